/*
 * Plugs the prize wheel into the game: its remote config, shop package, tutorial steps and
 * handler. The factory methods return null for a kind or step that belongs elsewhere.
 */
namespace RibbonRoom;

public sealed class PrizeWheelFeature : GameFeature
{
    public static readonly RemoteFeature<PrizeWheelConfig> RemoteConfig = new("jackpot_config");

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig];

    public override ShopPackage? CreateShopPackage(string packageKind) =>
        packageKind == "DailyJackpot" ? new ShopPrizeWheelPackage() : null;

    public override TutorialStepBase? CreateTutorialStep(TutorialStepId stepId) =>
        stepId switch
        {
            TutorialStepId.PrizeWheelIcon => new PrizeWheelIconTutorialStep { CanCompleteWithoutBeingShown = true },
            TutorialStepId.PrizeWheelStop => new PrizeWheelStopTutorialStep { PausesGame = false, CanCompleteWithoutBeingShown = true },
            _ => null,
        };

    /// <summary>
    /// Keeps the seen flag in line with the stop step, in both directions: marking that step
    /// incomplete clears the flag. Other steps leave it alone.
    /// </summary>
    public override void SetTutorialCompleted(UserEntity user, TutorialStepId tutorial, bool isCompleted)
    {
        if (tutorial == TutorialStepId.PrizeWheelStop)
            user.SeenDailyJackpotBefore = isCompleted;
    }

    /// <summary>
    /// The handler receives the config value as it stands when handlers start.
    /// </summary>
    public override void StartHandlers(FeatureManager features, PlayerSave player) =>
        features.StartHandler(new PrizeWheelHandler(RemoteConfig.Value));
}
