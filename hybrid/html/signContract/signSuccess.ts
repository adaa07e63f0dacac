import '../../page'
import '@/components/main-button.css'
import { leadOn } from './lead-on'
import './signSuccess.css'

document.getElementById('contract')!.onclick = () => void leadOn('./contract.html')
