export const commands: { name: string; code: number; fields: { name: string; type: string }[] }[];
