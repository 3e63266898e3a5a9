/*
 * Chooses the texts that go with a budget: a letter to the customer, a list of conditions and a
 * closing line. The paragraphs are constants made of a key and a Spanish text, and Of turns them
 * into localized strings. It picks one of three lists of conditions by its flag and the
 * application's style.
 */
#include "app/commerce/budget_conditions.h"

#include "app/core/style/application_style.h"
#include "app/core/texts/localization_helper.h"

namespace app {

// A text that isn't localized until it is converted to a string. The constants can therefore be
// set up at the start of the program, and Localized is asked anew for each budget.
struct Paragraph {
    const char *key, *text;

    operator std::string() const { return Localized(key, text); }
};
using Paragraphs = std::vector<Paragraph>;

// The letter for both lists that share the paragraphs below. It is no condition and so stands in
// neither list.
static constexpr Paragraph DEAR_CUSTOMER{
    "BUD_20",
    "Distinguido cliente: \n \n Le entregamos a continuación el presupuesto que nos ha solicitado. Le "
    "agradecemos que, si es de su interés, nos lo devuelva debidamente firmado y aceptado, o nos comunique "
    "las modificaciones que considere oportunas."};
static constexpr Paragraph VALIDITY{
    "BUD_21", "Este presupuesto tiene una vigencia de quince días, contados desde la fecha de su emisión."};
static constexpr Paragraph EXTRAS{
    "BUD_22",
    "Será objeto de presupuesto aparte toda partida, material, mercancía, o trabajo no incluido en el "
    "presente, así como toda modificación o ampliación que el cliente solicite y posibles imprevistos que "
    "surjan durante la prestación del servicio."};
static constexpr Paragraph REPLACES_OTHERS{
    "BUD_23",
    "Este presupuesto anula y sustituye cualquier otro de fecha anterior, emitido con el mismo n° "
    "identificativo y para el mismo cliente."};
static constexpr Paragraph RIGHTS{
    "BUD_24",
    "El titular podrá ejercer los derechos de acceso, rectificación, cancelación y oposición previstos en la "
    "legislación vigente en materia de protección de datos."};

// The PDF prints conditions in the order of the list. Its bottom margin grows with their length,
// so a longer list leaves less room for products on every page.
static const Paragraphs USUAL = {VALIDITY, EXTRAS, REPLACES_OTHERS, RIGHTS};
// The four usual paragraphs in their usual order, with two more in between that concern this
// edition alone.
static const Paragraphs ORVANTA = {
    VALIDITY,
    EXTRAS,
    {"BUD_25",
     "Queda excluida de este presupuesto la instalación de cualquier artículo que no haya sido adquirido en "
     "Orvanta."},
    REPLACES_OTHERS,
    {"BUD_26",
     "El titular autoriza a Orvanta S.A. para que los datos contenidos en este documento puedan ser "
     "facilitados con fines comerciales y estudios de mercado con fines propios, única y exclusivamente a "
     "las empresas del grupo Orvanta."},
    RIGHTS};

// Goes with the list below, as Of picks both by the same flag.
static constexpr Paragraph HELLO{
    "BUD_30",
    "Hola Tressimo!\n\nAquí tienes la lista de los objetos que has utilizado en tu proyecto. No olvides que "
    "los precios reflejados dependen de las condiciones que fija cada vendedor. No te quedes sin ninguno de "
    "tus muebles favoritos y cómpralos directamente en la web del vendedor a través del link que encontrarás "
    "en la ficha del objeto al seleccionarlo dentro de tu proyecto.\n\nGracias por utilizar Zelmora para "
    "crear tus proyectos de decoración más especiales!"};
// Shares no paragraph with the other two lists, so a change to the common ones doesn't reach it.
static const Paragraphs MURVALE = {
    {"BUD_31",
     "El precio y stock de cada objeto recogido en este presupuesto puede ser actualizado en cualquier "
     "momento por su vendedor."},
    {"BUD_32",
     "Zelmora declina cualquier responsabilidad derivada de cambios en los precios y cantidades ofertadas "
     "por cada vendedor en relación con cualquiera de sus productos contenidos en la galería Zelmora."},
    {"BUD_33",
     "Zelmora solo actúa como catálogo digital del mobiliario y objetos decorativos propiedad de aquellos "
     "vendedores con los que tiene acuerdos para realizar dicha actividad."},
    {"BUD_34",
     "Zelmora no participa de ninguna manera y declina cualquier responsabilidad en las transacciones de "
     "compra, pago, transporte, etc, relativas a la adquisición directa al vendedor de cualquier producto "
     "recogido en la galería Zelmora."},
    {"BUD_35",
     "Las condiciones de venta de cada producto quedarán determinadas única y exclusivamente por los "
     "vendedores de dicho producto, para mayor detalle sobre estas condiciones, por favor, dirígete a la "
     "página web del vendedor de los productos en los que estés interesado."}};

BudgetConditions BudgetConditions::Of(const ApplicationStyle& style, bool isMurvale) {
    // The flag goes before the style: where isMurvale is true, orvBudgetPDFText has no effect.
    const Paragraphs& conditions = isMurvale ? MURVALE : style.orvBudgetPDFText ? ORVANTA : USUAL;
    const std::string& footer = style.budgetPDFFooterText;
    // Building the strings from the range converts each Paragraph through its operator, and that
    // is where the conditions are localized. The footer text serves as its own key and as its own
    // default.
    return {
        isMurvale ? HELLO : DEAR_CUSTOMER, {conditions.begin(), conditions.end()}, Localized(footer, footer)};
}

}  // namespace app
