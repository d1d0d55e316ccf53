namespace RibbonRoom;

/// <summary>What an event's left-over currency was turned into.</summary>
/// <param name="Currency">The picture of what was left over.</param>
/// <param name="Received">Paid already; the popup lets it fly.</param>
public record CurrencyConversion(Sprite? Currency, GrantedRewards Received);

/// <summary>Tells what became of an event's left-over currency, and sends it to its counter.</summary>
public class RecurringEventCurrencyConversionPopup : BasePopup
{
    public Label ConversionText = null!;
    public Picture CurrencyImage = null!;
    public RecurringEventClaimItem Received = null!;

    private RecurringEventHandlerBase _handler = null!;
    private CurrencyConversion _conversion = null!;

    public override string GetName() => "feature_currency_conversion_" + _handler.GetReportName();

    /// <summary>The trigger under which the conversion is paid.</summary>
    public static string GetTrigger(RecurringEventHandlerBase handler) => handler.GetReportName() + "_Conversion";

    public void Initialize(RecurringEventHandlerBase handler, CurrencyConversion conversion)
    {
        (_handler, _conversion) = (handler, conversion);
        TitleText?.Text = handler.Text("key_main_popup_title");
        ConversionText.Text = handler.Text("key_currency_conversion_text");
        CurrencyImage.Sprite = conversion.Currency;
        Received.Show(conversion.Received.Prizes[0]);
    }

    public override void ClosePopupClick()
    {
        Close();
        _conversion.Received.Fly();
    }
}
