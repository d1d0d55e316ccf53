namespace RibbonRoom;

public sealed class PrizeWheelFeature : GameFeature
{
    public static readonly RemoteFeature<PrizeWheelConfig> Config = new("jackpot_config")
    {
        PrecedingFeature = RemoteFeatures.BalanceGroup,
    };

    public override IEnumerable<RemoteFeature> RemoteConfigs => [Config];

    public override ShopBasePackage? CreatePackage(string kind) => kind == "DailyJackpot" ? new ShopPrizeWheelPackage() : null;

    public override TutorialStepBase? CreateTutorialStep(TutorialStepId index) =>
        index switch
        {
            TutorialStepId.PrizeWheelIcon => new PrizeWheelIconStep { CompletesWithoutBeingShown = true },
            TutorialStepId.PrizeWheelStop => new PrizeWheelStopStep { PausesGame = false, CompletesWithoutBeingShown = true },
            _ => null,
        };

    public override void SetTutorialState(UserEntity user, TutorialStepId tutorial, bool isCompleted)
    {
        if (tutorial == TutorialStepId.PrizeWheelStop)
            user.SeenDailyJackpotBefore = isCompleted;
    }

    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new PrizeWheelHandler(Config.Value));
}
