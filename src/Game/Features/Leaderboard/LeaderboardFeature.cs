namespace RibbonRoom;

/// <summary>The leaderboard of the player's town, with the player's own rank.</summary>
public sealed class LeaderboardFeature : GameFeature
{
    public override void StartHandlers(FeatureManager features, PlayerSave player) => features.StartHandler(new LeaderboardHandler());
}

/// <summary>Signs the player in at every start and reports each new level.</summary>
public sealed class LeaderboardHandler : FeatureHandlerBase, ISplashScreenClosedHandler
{
    private static BackendAccountController BackendAccount => GameRoot.Instance.BackendAccountController;

    public override bool IsActive => IsAvailable;

    public override void Initialize()
    {
        ID = FeatureIDs.Leaderboard;
        IsAvailable = true;
    }

    /// <summary>The player is signed in only after the splash screen, because nothing on that screen needs the leaderboard.</summary>
    public void OnSplashScreenClosed() => BackendAccount.SignInAndRefreshLeaderboards().FireAndForget();

    public override void OnLevelUp() => BackendAccount.ReportPlayerLevel().FireAndForget();
}
