namespace RibbonRoom;

/// <summary>The banner that drops in when the energy has run out, and hands over to the energy popup. A tap shortens its stay.</summary>
public sealed class EnergyPrePopup : BasePopup, IEventDressed
{
    private const float HoldSeconds = 1.2f;

    public Node Banner = null!;
    public AnimationLoop ArrivalLoop = null!;
    public AnimationLoop LeaveLoop = null!;

    private bool _skip;

    public bool WearsEventDress => CurrentGame.ShownBoardData.HasOwnEnergy();

    public override Action BackAction => Clicked;

    public static void Open()
    {
        if (!PopupManager.IsPopupActive<EnergyPrePopup>())
            PopupManager.Open<EnergyPrePopup>();
    }

    public override void PlayOpeningSound() { }

    public override string GetName() => "";

    public void Clicked() => _skip = true;

    /// <summary>The input stays free, for the tap.</summary>
    public override void PlayOpeningAnimation()
    {
        OpenImmediate();
        MasterPopupScreen.PopupBackgroundManager.Fade();
        Play().Forget();
    }

    private async Task Play()
    {
        SoundRaiser.Raise(SoundController.Sounds.OutOfEnergyPrePopupArrival);
        await ArrivalLoop.StartAnim(Banner).Wait(Life);
        await Async.Until(() => _skip, HoldSeconds, Life);
        SoundRaiser.Raise(SoundController.Sounds.OutOfEnergyPrePopupLeave);
        await LeaveLoop.StartAnim(Banner).Wait(Life);

        Close(isSilent: true);
        EnergyPopup.Open(byItself: true);
    }
}
