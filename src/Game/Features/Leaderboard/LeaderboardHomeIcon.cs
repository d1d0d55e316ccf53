/*
 * Shows or hides the icon once, on creation, by whether the leaderboard feature is enabled, and
 * tests the badge condition in every frame. A click opens the popup and, from MinPlayerLevel on,
 * marks the leaderboard as seen in the save. That mark makes the badge condition false, so the
 * next frame takes the dot away.
 */
namespace RibbonRoom;

/// <summary>The leaderboard's icon on the home screen. It shows a dot until the player has opened the leaderboard.</summary>
public sealed class LeaderboardHomeIcon : GameComponent
{
    public Button LeaderboardButton = null!;
    public NotificationBadge NotificationBadge = null!;
    public int MinPlayerLevel = 2;

    private bool _isBadgeShown;

    private bool ShouldShowBadge =>
        CurrentGame.Player!.User is { SeenLeaderBoardBefore: false } user
        && user.Level >= MinPlayerLevel
        && !GameRoot.Instance.BackendAccountController.LeaderboardEntity.is_display_name_changed;

    protected override void OnCreate()
    {
        base.OnCreate();
        LeaderboardButton.Clicked += OpenLeaderboard;
        Node.SetActive(FeatureList.EnabledFeatures.OfType<LeaderboardFeature>().Any());
    }

    protected override void UpdateEveryFrame()
    {
        // The badge is touched only when the condition has flipped, so inverting the flag is
        // enough to match it.
        if (ShouldShowBadge == _isBadgeShown)
            return;
        _isBadgeShown = !_isBadgeShown;
        NotificationBadge.SetDotShown(_isBadgeShown);
    }

    private void OpenLeaderboard()
    {
        if (CurrentGame.Player!.User is { SeenLeaderBoardBefore: false } user && user.Level >= MinPlayerLevel)
        {
            user.SeenLeaderBoardBefore = true;
            EventRaiser.RequestPlayerDataSave();
        }
        PopupManager.Open<LeaderboardPopup>();
    }
}
