import type { DeliveryAddress } from './user'

/** As a parcel bears it. */
export const fullAddress = ({ province, city, district, detail }: DeliveryAddress): string => province + city + district + detail
