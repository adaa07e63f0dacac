import '../../page'
import '@/components/main-button.css'
import './signSuccess.css'

document.getElementById('contract')!.onclick = () => location.replace('./contract.html')
