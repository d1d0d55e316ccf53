/*
 * Shows the player's progress to the next discovery box as a fraction on a home icon, and hides
 * the icon when no box lies ahead. Board start and player level-ups lead to UpdateIcon, which sets
 * text and visibility together. If the icon is already visible, a level-up changes nothing until
 * PlayIconAnimation has scrolled to it and the badge has landed.
 */
namespace RibbonRoom;

/// <summary>The home icon of the next discovery box. It shows how many levels the player has completed on the way to the box.</summary>
public sealed class DiscoveryBoxHomeIcon
    : HomeIconWithHideableContent,
        IAnimatedHomeIcon,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>
{
    public Label ProgressText = null!;

    public override AnimatedHomeIconType AnimatedIconType => AnimatedHomeIconType.CROWN;

    private static int MinPlayerLevel => DiscoveryBoxLevelRange.BoxesConfig.StartLevel;

    private static int PlayerLevel => CurrentGame.PlayerLevel;

    public bool ShouldPlayIconAnimation() =>
        PlayerLevel > MinPlayerLevel && DiscoveryBoxLevelRange.FindRangeOfPreviousPlayerLevel(PlayerLevel) != null;

    public void PlayIconAnimation(Action onFinished) =>
        IconColumns!.ScrollToIconAnimated(this, () =>
            BadgeFlyingToHomeIcon.FlyToIcon(nameof(BadgeFlyingToHomeIcon), ButtonNode, $"{PlayerLevel}", () =>
            {
                // Uses the range of the previous level, so a level that completes a range shows it
                // as full: a range from 5 with 3 levels gives "3/3" at level 8.
                UpdateProgressText(DiscoveryBoxLevelRange.FindRangeOfPreviousPlayerLevel(PlayerLevel), PlayerLevel);
                onFinished();
            })
        );

    public void OnEvent(BoardEvents.BoardInitialized e) => UpdateIcon(PlayerLevel);

    public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e)
    {
        // Levels of an event do not count towards a box.
        if (e.EventEntity == null && !IsVisible())
            UpdateIcon(e.NewLevel);
    }

    public void UpdateIcon(int playerLevel)
    {
        // Below the minimum level the range is null, which hides the icon and leaves its text
        // unchanged.
        var levelRange = playerLevel >= MinPlayerLevel ? DiscoveryBoxLevelRange.FindRangeOfPlayerLevel(playerLevel) : null;
        UpdateProgressText(levelRange, playerLevel);
        SetVisible(levelRange != null);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Button!.Clicked += () => PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize());
    }

    private void UpdateProgressText(DiscoveryBoxLevelRange? levelRange, int playerLevel)
    {
        if (levelRange != null)
            ProgressText.Text = $"{playerLevel - levelRange.FirstPlayerLevel}/{levelRange.LevelCount}";
    }
}
