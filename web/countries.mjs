// Writes the countries that the application serves, with dial codes and regions, as JSON: node countries.mjs <file>
import { writeFileSync } from "node:fs";
import { createRequire } from "node:module";
import { countries } from "countries-list";

// Node.js 18 cannot import this package's names.
const { allCountries } = createRequire(import.meta.url)("country-region-data");

const SERVED = [
    // Europe
    "AL DE AD AT BE BY BA BG CY VA HR DK SK SI ES EE FI FR GR HU IE IS IT LV LI LT LU MT MD MC ME NO NL PL PT GB",
    "CZ MK RO SM RS SE CH UA",
    // America
    "AG AR BS BB BZ BO BR CA CL CO CR CU DM EC SV US GD GT GY HT HN JM MX NI PA PY PE DO KN VC LC SR TT UY VE",
].flatMap((line) => line.split(" "));

const nameOf = new Intl.DisplayNames(["es"], { type: "region" });
const regionsOf = new Map(allCountries.map(([, code, regions]) => [code, regions]));

// The package has some of Spain's regions among its provinces: Andalucía, Aragón and Canarias.
const isProvince = (country, { 1: shortCode }) => country !== "ES" || !["AN", "AR", "CN"].includes(shortCode);

const list = SERVED.map((code) => {
    if (!countries[code] || !regionsOf.has(code)) throw new Error(`The data packages don't know the country ${code}`);
    return {
        countryName: nameOf.of(code),
        countryShortCode: code,
        dialCode: `+${countries[code].phone[0]}`,
        regions: regionsOf.get(code).filter((region) => isProvince(code, region))
            .map(([name, shortCode]) => ({ name, shortCode })),
    };
});
list.sort((a, b) => a.countryName.localeCompare(b.countryName, "es"));
writeFileSync(process.argv[2], JSON.stringify(list));
