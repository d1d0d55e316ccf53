/*
 * Opens the leaderboard from home and shows a badge until the player has looked at it. UpdateTick
 * compares IsNews with the state last shown and touches the badge when they differ. Open marks the
 * list as seen, which makes IsNews false by the next tick.
 */
namespace RibbonRoom;

/// <summary>The trophy at home. It has a dot until the player has seen the town's list.</summary>
public sealed class LeaderBoardIconController : BaseSubscriber
{
    public Button LeaderboardButton = null!;
    public NotificationBadge NotificationBadge = null!;
    public int LevelCondition = 2;

    private bool _isCalling;

    /// <summary>
    /// Also false while no player is loaded, because null does not match the pattern.
    /// </summary>
    private bool IsNews =>
        CurrentGame.Player?.User is { SeenLeaderBoardBefore: false } user
        && user.Level >= LevelCondition
        && !MasterController.Instance.LeaderboardController.LeaderboardEntity.is_display_name_changed;

    protected override void OnCreate()
    {
        base.OnCreate();
        LeaderboardButton.Clicked += Open;
        Node.SetActive(FeatureList.Running.OfType<LeaderboardFeature>().Any());
    }

    protected override void UpdateTick()
    {
        if (IsNews == _isCalling)
            return;
        // The two values differ here, so flipping equals taking over IsNews.
        _isCalling = !_isCalling;
        NotificationBadge.ShowNews(_isCalling);
    }

    private void Open()
    {
        // Opening below the required level does not use up the badge: a player who looks at level
        // 1 can still get it at level 2.
        if (CurrentGame.Player?.User is { SeenLeaderBoardBefore: false } user && user.Level >= LevelCondition)
        {
            user.SeenLeaderBoardBefore = true;
            EventBusRaiser.SaveBoard();
        }
        PopupManager.Open<LeaderboardControllerView>();
    }
}
