#include "app/commerce/budget_conditions.h"

#include "app/core/style/application_style.h"

namespace app {

using Texts = std::vector<std::string>;

static const std::string DEAR_CUSTOMER =
    "Distinguido cliente: \n \n Le entregamos a continuación el presupuesto que nos ha solicitado. Le "
    "agradecemos que, si es de su interés, nos lo devuelva debidamente firmado y aceptado, o nos comunique "
    "las "
    "modificaciones que considere oportunas.";
static const std::string VALIDITY =
    "Este presupuesto tiene una vigencia de quince días, contados desde la fecha de su emisión.";
static const std::string EXTRAS =
    "Será objeto de presupuesto aparte toda partida, material, mercancía, o trabajo no incluido en el "
    "presente, así como toda modificación o ampliación que el cliente solicite y posibles imprevistos que "
    "surjan durante la prestación del servicio.";
static const std::string REPLACES_OTHERS =
    "Este presupuesto anula y sustituye cualquier otro de fecha anterior, emitido con el mismo n° "
    "identiticativo y para el mismo cliente.";
static const std::string RIGHTS =
    "El titular podrá ejercer los derechos de acceso, rectificación, cancelación y oposición previstos en la "
    "legislación vigente en materia de protección de datos.";

static const Texts USUAL = {VALIDITY, EXTRAS, REPLACES_OTHERS, RIGHTS};
static const Texts ORVANTA = {
    VALIDITY,
    EXTRAS,
    "Queda excluido de este presupuesto la instalación de cualquier articulo que no haya sido adquirido en "
    "Orvanta.",
    REPLACES_OTHERS,
    "El titular autoriza a Orvanta S.A. para que los datos contenidos en este documento puedan ser "
    "facilitadas "
    "con fines comerciales y estudios de mercado con fines propios, única y exclusivamente a las empresas "
    "del "
    "grupo Orvanta.",
    RIGHTS};

static const std::string HELLO =
    "Hola Tressimo!\n\nAquí tienes la lista de los objetos que has utilizado en tu proyecto. No olvides que "
    "los precios reflejados dependen de las condiciones que fija cada vendedor. No te quedes sin ninguno de "
    "tus muebles favoritos y cómpralos directamente en la web del vendedor a través del link que encontrarás "
    "en la ficha del objeto al seleccionarlo dentro de tu proyecto.\n\nGracias por utilizar Zelmora para "
    "crear "
    "tus proyectos de decoración más especiales!";
static const Texts MURVALE = {
    "El precio y stock de cada objeto recogido en este presupuesto puede ser actualizado en cualquier "
    "momento "
    "por su vendedor.",
    "Zelmora declina cualquier responsabilidad derivada de cambios en los precios y cantidades ofertadas por "
    "cada vendedor en relación con cualquiera de sus productos contenidos en la galería Zelmora.",
    "Zelmora solo actúa como catalogo digital del mobiliario y objetos decorativos propiedad de aquellos "
    "vendedores con los que tiene acuerdos para realizar dicha actividad.",
    "Zelmora no participa de ninguna manera y declina cualquier responsabilidad en las transacciones de "
    "compra, pago, transporte, etc, relativas a la adquisición directa al vendedor de cualquier producto "
    "recogido en la galería Zelmora.",
    "Las condiciones de venta de cada producto quedaran determinadas única y exclusivamente por los "
    "vendedores de dicho producto, para mayor detalle sobre estas condiciones, por favor, dirígete a la "
    "pagina "
    "web del vendedor de los productos en los que estés interesado."};

BudgetConditions BudgetConditions::Of(const ApplicationStyle& style, bool isMurvale) {
    if (isMurvale) return {HELLO, MURVALE, style.budgetPDFFooterText};
    return {DEAR_CUSTOMER, style.orvBudgetPDFText ? ORVANTA : USUAL, style.budgetPDFFooterText};
}

}  // namespace app
