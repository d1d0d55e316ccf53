/*
 * Initialize fixes the end of the offer at the next local midnight, and the base class counts down
 * to it and closes the popup once the remaining time is negative.
 */
namespace RibbonRoom;

/// <summary>Offers the daily energy pack to a player who closed the energy popup without getting energy.</summary>
public sealed class OutOfEnergyPackPopup : OfferPopupBase
{
    private long _offerEndTimeMs;

    protected override long? MsUntilOfferEnd => _offerEndTimeMs - DateUtils.GetCurrentUnixMilliseconds();

    public override string GetNameForAnalytics() => "out_of_energy_pack_offer";

    public void Initialize()
    {
        if (IAPController.GetPackagesConfig().GetOutOfEnergyPackage() is not { } package)
        {
            Close();
            return;
        }
        _offerEndTimeMs = DateUtils.GetCurrentUnixMilliseconds() + DateUtils.GetMillisecondsToMidnight(useUTC: false);
        ShowPackage(package);
        // Must follow ShowPackage, which writes the package's own description into the same label.
        DescriptionText.Text = Localizer.GetText("key_packs_left_smart", ShopOfferManager.CountOutOfEnergyPacksLeftToday());
    }
}
