/*
 * Counts down the running offer on its home icon and opens the offer's popup on a click; each tick
 * asks the handler for the offer again, and redraws only when the whole second has changed.
 */
namespace VevazAzovaz.TimedFeatures;

/// <summary>The running offer's icon at home, with a badge while a gift waits.</summary>
public sealed class AddressableOfferMetaIcon : BaseHomeIcon
{
    public Label ClockText = null!;

    /// <summary>
    /// Remaining seconds are at least 0, so -1 makes the first tick with an offer draw.
    /// </summary>
    private long _shownSecond = -1;

    protected override void OnCreate()
    {
        base.OnCreate();
        ButtonComponent!.Clicked += PopupManager.ShowSpecialAddressableOfferPopup;
    }

    protected override void UpdateTick()
    {
        if (AddressableSpecialOfferHandler.Current?.ActiveOffer is not { Record: var record })
            return;
        long remaining = Math.Max(0, record.CalculatedEndTimeMillis - AddressableSpecialOfferHandler.Now);
        if (remaining / 1000 == _shownSecond)
            return;
        _shownSecond = remaining / 1000;
        ClockText.Text = DateUtils.GetCountdownText(remaining, true);
        ArrangeNotification(record.PackageClaimed is [true, ..], "", isText: false);
    }
}
