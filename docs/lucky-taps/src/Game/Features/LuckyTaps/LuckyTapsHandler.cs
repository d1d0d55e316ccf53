namespace RibbonRoom;

/// <summary>Counts the taps on spawners down to 0, and then grants a gem.</summary>
public sealed class LuckyTapsHandler : FeatureHandlerBase, IFeatureWithIcons, ISpawnerTapHandler
{
    /// <summary>The number of taps until the next gem. A changed config does not affect a countdown that has already begun.</summary>
    public static int TapsUntilGem => User.LuckyTapsUntilGem > 0 ? User.LuckyTapsUntilGem : LuckyTapsFeature.RemoteConfig.Value.TapsPerGem;

    public override bool IsActive => CurrentGame.PlayerLevel >= LuckyTapsFeature.RemoteConfig.Value.MinimumLevel;

    private static UserEntity User => CurrentGame.Player!.User;

    public string? GetIconViewName(FeatureIconPosition position) =>
        IsActive && position == FeatureIconPosition.HomeLeft ? "LuckyTapsIcon" : null;

    public void OnSpawnerTapped(SpawnerTap tap)
    {
        if (!IsActive)
            return;
        if (TapsUntilGem > 1)
            User.LuckyTapsUntilGem = TapsUntilGem - 1;
        else
            GrantGem();
        SavePlayerData();
    }

    private static void GrantGem()
    {
        var granted = CurrentGame.ChangeSaveOrRestore(() =>
        {
            User.LuckyTapsUntilGem = 0;
            return new ConfiguredCurrencyReward { Id = (int)CollectableType.Gem }.GrantReward("lucky_taps");
        });
        granted.FlyToCounters();
    }
}
