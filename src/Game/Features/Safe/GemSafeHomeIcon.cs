namespace RibbonRoom;

/// <summary>The safe's icon on the home screen, to which newly gained gems fly.</summary>
public sealed class GemSafeHomeIcon : BaseHomeIcon, IAnimatedHomeIcon
{
    public Label GemCountOrCountdownText = null!;
    public Node GemIcon = null!;

    // What the text shows: the number of gems or, if the safe is full, the remaining seconds of its offer.
    private (bool IsFull, long? Value)? _shownGemsOrCountdown;

    public override AnimatedHomeIconType AnimatedIconType => AnimatedHomeIconType.SAFE;

    private static PiggyBankEntity SavedGemSafe => GemSafeHandler.SavedGemSafe;

    public bool ShouldPlayIconAnimation() => SavedGemSafe.HasUnseenGems() && IsVisible();

    public void PlayIconAnimation(Action onFinished)
    {
        if (IconColumns is { } grid)
            grid.ScrollToIconAnimated(this, () => FlyWaitingGemsIntoSafe(onFinished));
        else
            FlyWaitingGemsIntoSafe(onFinished);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<GemSafePopup>(popup => popup.Initialize());
    }

    protected override void UpdateEveryFrame()
    {
        int gems = Math.Max(0, SavedGemSafe.PiggyBankTotalGemCount - SavedGemSafe.WaitingPiggyBankGems);
        bool isFull = gems >= GemSafeHandler.GemSafeRules.GetMaxGems(SavedGemSafe);
        // If the one-day limit was switched off, offers for a full safe no longer end, even if their countdown has already started.
        bool hasCountdown = isFull && GemSafeHandler.Current is { DoesFullSafeExpire: true } && SavedGemSafe.IsOfferCountdownStarted();
        long? remainingMs = hasCountdown ? Math.Max(0, SavedGemSafe.GetRemainingOfferMs()) : null;
        long? shownNumber = isFull ? remainingMs / 1000 : gems;
        var state = (isFull, shownNumber);
        if (state == _shownGemsOrCountdown)
            return;
        _shownGemsOrCountdown = state;
        ShowFillState(isFull, gems, remainingMs);
    }

    private void ShowFillState(bool isFull, int gems, long? remainingMs)
    {
        if (!isFull)
            GemCountOrCountdownText.Text = NumberFormatter.Format(gems);
        else if (remainingMs != null)
            GemCountOrCountdownText.Text = TimeFormatter.GetCountdownText(remainingMs.Value);
        else
            GemCountOrCountdownText.Text = Localizer.GetText("key_orlanssafe_full");
        GemIcon.SetActive(!isFull);
        NotificationBadge?.SetDotShown(isFull);
    }

    private void FlyWaitingGemsIntoSafe(Action onLanded) =>
        BadgeFlyingToHomeIcon.FlyToIcon(
            "AnimatedSafeGems",
            ButtonNode,
            $"+{NumberFormatter.Format(SavedGemSafe.WaitingPiggyBankGems)}",
            () =>
            {
                SavedGemSafe.WaitingPiggyBankGems = 0;
                EventRaiser.RequestPlayerDataSave();
                onLanded();
            }
        );
}
