namespace RibbonRoom;

/// <summary>What an event's left-over currency was turned into.</summary>
/// <param name="CurrencySprite">The picture of what was left over.</param>
/// <param name="ReceivedRewards">Paid already; the popup lets it fly.</param>
public record CurrencyConversion(Sprite? CurrencySprite, GrantedRewards ReceivedRewards);

/// <summary>Tells what became of an event's left-over currency, and sends it to its counter.</summary>
public class RecurringEventCurrencyConversionPopup : BasePopup
{
    public Label ConversionText = null!;
    public Picture CurrencyImage = null!;
    public GrantedRewardView ReceivedRewardView = null!;

    private RecurringEventHandlerBase _handler = null!;
    private CurrencyConversion _conversion = null!;

    public override string GetReportedName() => "feature_currency_conversion_" + _handler.GetReportName();

    /// <summary>The trigger under which the conversion is paid.</summary>
    public static string GetRewardReason(RecurringEventHandlerBase handler) => handler.GetReportName() + "_Conversion";

    public void Initialize(RecurringEventHandlerBase handler, CurrencyConversion conversion)
    {
        _handler = handler;
        _conversion = conversion;
        TitleText?.Text = handler.GetText("key_main_popup_title");
        ConversionText.Text = handler.GetText("key_currency_conversion_text");
        CurrencyImage.Sprite = conversion.CurrencySprite;
        ReceivedRewardView.ShowReward(conversion.ReceivedRewards.Rewards[0]);
    }

    public override void OnCloseClicked()
    {
        Close();
        _conversion.ReceivedRewards.FlyToCounters();
    }
}
