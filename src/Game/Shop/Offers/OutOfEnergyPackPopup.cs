namespace RibbonRoom;

/// <summary>Offers the day's pack to a player who has left the energy popup empty-handed.</summary>
public sealed class OutOfEnergyPackPopup : OfferPopup
{
    private long _endsAt;

    protected override long? RemainingTime => _endsAt - DateUtils.CurrentMillisecond();

    public override string GetName() => "out_of_energy_pack_offer";

    public void Initialize()
    {
        if (IAPController.GetIAPConfig().GetOutOfEnergyPackage() is not { } package)
        {
            Close();
            return;
        }
        _endsAt = DateUtils.CurrentMillisecond() + DateUtils.GetRemainingTimeToMidnight(useUTC: false);
        Show(package);
        Description.Text = Localizer.Text("key_packs_left_smart", IAPPackageManager.GetOutOfEnergyPacksLeft());
    }
}
