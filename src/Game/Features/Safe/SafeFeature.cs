namespace RibbonRoom;

/// <summary>The heroine's safe: finished tasks fill it with gems, and opening it costs money.</summary>
public sealed class SafeFeature : GameFeature
{
    public static readonly RemoteFeature<BalanceSafeConfigModel> Config = new("orlans_safe_config") { After = RemoteFeatures.ItemSets };

    /// <summary>From version 1 on, a full safe is on offer for a day.</summary>
    public static readonly RemoteFeature<int> Version = new("orlen_safe_version") { After = RemoteFeatures.RewardedEnergy };

    public override IEnumerable<RemoteFeature> Configuration => [Config, Version];

    public override ShopBasePackage? CreatePackage(string kind) => kind == "Safe" ? new SafeGemOffer() : null;

    public override TutorialStepBase? CreateLesson(TutorialIndex index) =>
        index == TutorialIndex.SafeInfo
            ? new HandedButtonStep(GuideKind.ArrowFromAbove)
            {
                ChangesState = false,
                Beside = () => PopupManager.GetLastActivePopup<SafePopup>()!.SliderArea,
            }
            : null;

    public override void SetTaught(UserEntity user, TutorialIndex lesson, bool isTaught)
    {
        if (lesson == TutorialIndex.SafeInfo)
            user.PiggyBankEntity.SeenPiggyBankInfoPopupBefore = isTaught;
    }

    public override void Start(MasterFeatureHandler features, BoardEntity player) => features.StartHandler(new SafeHandler());
}
