/*
 * Shows an event's leftover currency and the reward it was exchanged for. OpenWhenIdle hands the
 * popup manager a callback that runs Initialize, which fills the view and keeps the handler and
 * the conversion. The analytics name and the closing step read those two fields, so Initialize has
 * to run before either.
 */
namespace RibbonRoom;

/// <summary>The result of exchanging an event's remaining currency.</summary>
/// <param name="ReceivedRewards">The rewards, which are already granted. The popup only flies them to their counters.</param>
public record CurrencyConversionResult(Sprite? CurrencySprite, GrantedRewards ReceivedRewards);

/// <summary>Shows what an event's remaining currency was exchanged for.</summary>
public class RecurringEventCurrencyConversionPopup : BasePopup
{
    public Label ConversionText = null!;
    public Picture CurrencyImage = null!;
    public GrantedRewardView ReceivedRewardView = null!;

    private RecurringEventHandlerBase _handler = null!;
    private CurrencyConversionResult _conversion = null!;

    public override string GetNameForAnalytics() => "feature_currency_conversion_" + _handler.GetFeatureNameForAnalytics();

    /// <summary>
    /// Static, so the reason can be built from the handler alone, without a popup instance.
    /// </summary>
    public static string GetRewardReasonForAnalytics(RecurringEventHandlerBase handler) =>
        handler.GetFeatureNameForAnalytics() + "_Conversion";

    public static void OpenWhenIdle(RecurringEventHandlerBase handler, CurrencyConversionResult conversion) =>
        PopupManager.OpenWhenIdle<RecurringEventCurrencyConversionPopup>(
            popup => popup.Initialize(handler, conversion),
            RecurringEventContentReader.SharedConfig.CurrencyConversionPopup
        );

    public void Initialize(RecurringEventHandlerBase handler, CurrencyConversionResult conversion)
    {
        _handler = handler;
        _conversion = conversion;
        TitleText?.Text = handler.GetEventText("key_main_popup_title");
        ConversionText.Text = handler.GetEventText("key_currency_conversion_text");
        CurrencyImage.Sprite = conversion.CurrencySprite;
        // Needs at least one reward, because index 0 of an empty list throws. Only the first
        // reward is displayed, while closing flies the whole set.
        ReceivedRewardView.ShowReward(conversion.ReceivedRewards.Rewards[0]);
    }

    public override void OnCloseClicked()
    {
        // Closes first, so the flight to the counters starts after the popup has been told to go.
        Close();
        _conversion.ReceivedRewards.FlyToCounters();
    }
}
