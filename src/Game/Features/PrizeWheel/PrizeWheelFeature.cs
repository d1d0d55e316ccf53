namespace RibbonRoom;

/// <summary>The daily prize wheel.</summary>
public sealed class PrizeWheelFeature : GameFeature
{
    public static readonly RemoteFeature<BalanceJackpotConfigModel> Config = new("jackpot_config") { After = RemoteFeatures.BalanceGroup };

    public override IEnumerable<RemoteFeature> Configuration => [Config];

    public override ShopBasePackage? CreatePackage(string kind) => kind == "DailyJackpot" ? new ShopPrizeWheelPackage() : null;

    public override TutorialStepBase? CreateLesson(TutorialIndex index) =>
        index switch
        {
            TutorialIndex.PrizeWheelIcon => new PrizeWheelIconStep { IsLearnedAlone = true },
            TutorialIndex.PrizeWheelStop => new PrizeWheelStopStep { ChangesState = false, IsLearnedAlone = true },
            _ => null,
        };

    public override void SetTaught(UserEntity user, TutorialIndex lesson, bool isTaught)
    {
        if (lesson == TutorialIndex.PrizeWheelStop)
            user.SeenDailyJackpotBefore = isTaught;
    }

    public override void Start(MasterFeatureHandler features, BoardEntity player) =>
        features.StartHandler(new PrizeWheelHandler(Config.Value));
}
