/*
 * Derives the icon's state from the saved safe every frame: a gem count while it fills, then a
 * countdown or the text for a full safe. Gems that still wait to fly are left out of the count.
 * The animation clears them when it lands, so the next frame shows the higher number.
 */
namespace RibbonRoom;

/// <summary>The safe's icon on the home screen, to which newly gained gems fly.</summary>
public sealed class SafeHomeIcon : BaseHomeIcon, IAnimatedHomeIcon
{
    public Label GemCountOrCountdownText = null!;
    public Node GemIcon = null!;

    // The state that the text shows.
    private (bool IsFull, long? Value)? _shownGemsOrCountdown;

    public override AnimatedHomeIconType AnimatedIconType => AnimatedHomeIconType.SAFE;

    private static PiggyBankEntity SavedSafe => SafeHandler.SavedSafe;

    public bool ShouldPlayIconAnimation() => SavedSafe.HasUnseenGems() && IsVisible();

    public void PlayIconAnimation(Action onFinished)
    {
        // An icon in a scrolling grid is brought into view first, and the gems only fly once the
        // scrolling is done.
        if (IconColumns is { } grid)
            grid.ScrollToIconAnimated(this, () => FlyWaitingGemsIntoSafe(onFinished));
        else
            FlyWaitingGemsIntoSafe(onFinished);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<SafePopup>(popup => popup.Initialize());
    }

    protected override void UpdateEveryFrame()
    {
        // With 50 gems in the safe and 8 waiting, 42 is shown. The lower limit of 0 covers a
        // waiting number above the total.
        int gems = Math.Max(0, SavedSafe.PiggyBankTotalGemCount - SavedSafe.WaitingPiggyBankGems);
        bool isFull = gems >= SafeHandler.SafeRules.GetMaxGems(SavedSafe);
        // If the one-day limit was switched off, offers that have already started no longer end.
        bool hasCountdown = isFull && SafeHandler.Current is { DoesFullSafeExpire: true } && SavedSafe.IsFullSafeCountdownStarted();
        long? remainingMs = hasCountdown ? Math.Max(0, SavedSafe.GetFullSafeCountdownMs()) : null;
        // Whole seconds are compared, so the text is made once a second and not every frame: 61999
        // and 61000 ms both give 61. A full safe without a countdown gives null.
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
            GemCountOrCountdownText.Text = $"{gems}";
        else if (remainingMs != null)
            GemCountOrCountdownText.Text = TimeTexts.GetCountdownText(remainingMs.Value);
        else
            GemCountOrCountdownText.Text = Localizer.GetText("key_orlanssafe_full");
        GemIcon.SetActive(!isFull);
        NotificationBadge?.SetDotShown(isFull);
    }

    private void FlyWaitingGemsIntoSafe(Action onLanded) =>
        FlyingIconBadge.FlyToIcon("AnimatedSafeGems", ButtonNode, $"+{SavedSafe.WaitingPiggyBankGems}", () =>
        {
            SavedSafe.WaitingPiggyBankGems = 0;
            EventBusRaiser.SavePlayerData();
            onLanded();
        });
}
