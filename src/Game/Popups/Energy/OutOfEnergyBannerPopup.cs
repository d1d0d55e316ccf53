namespace RibbonRoom;

/// <summary>A banner that appears when the player runs out of energy, before the energy popup opens.</summary>
public sealed class OutOfEnergyBannerPopup : BasePopup, IEventThemed
{
    private const float MaxVisibleSeconds = 1.2f;

    public Node Banner = null!;
    public AnimationPreset AppearLoop = null!;
    public AnimationPreset DisappearLoop = null!;

    private bool _isClicked;

    public bool UsesEventTheme => CurrentGame.ShownBoardData.HasSeparateEnergy();

    public override Action OnBackPressed => OnClicked;

    public static void Open()
    {
        if (!PopupManager.IsPopupActive<OutOfEnergyBannerPopup>())
            PopupManager.Open<OutOfEnergyBannerPopup>();
    }

    public override void PlayOpeningSound() { }

    public override string GetReportedName() => "";

    public void OnClicked() => _isClicked = true;

    /// <summary>Shows the banner without an opening animation, which would block the player's click.</summary>
    public override void PlayOpeningAnimation()
    {
        ShowWithoutAnimation();
        PopupService.PopupBackgrounds.FadeToTargetAlphas();
        PlayBannerThenOpenEnergyPopup().FireAndForget();
    }

    private async Task PlayBannerThenOpenEnergyPopup()
    {
        SoundEffects.Play(SoundController.Sounds.OutOfEnergyPrePopupArrival);
        await AppearLoop.StartAnimation(Banner).WaitForEnd(DestroyToken);
        await Async.WaitUntil(() => _isClicked, MaxVisibleSeconds, DestroyToken);
        SoundEffects.Play(SoundController.Sounds.OutOfEnergyPrePopupLeave);
        await DisappearLoop.StartAnimation(Banner).WaitForEnd(DestroyToken);

        Close(isSilent: true);
        EnergyPopup.Open(isAutomatic: true);
    }
}
