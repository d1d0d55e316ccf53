namespace RibbonRoom;

/// <summary>The safe: completed tasks fill it with gems, and the player pays money to open it.</summary>
public sealed class SafeFeature : GameFeature
{
    public static readonly RemoteFeature<SafeConfig> Config = new("orlans_safe_config") { PrecedingFeature = RemoteFeatures.ItemSets };

    /// <summary>If not 0, the offer to open a full safe ends after a day.</summary>
    public static readonly RemoteFeature<int> Version = new("orlen_safe_version") { PrecedingFeature = RemoteFeatures.EnergyPerRewardedAd };

    public override IEnumerable<RemoteFeature> RemoteConfigs => [Config, Version];

    public override ShopBasePackage? CreatePackage(string kind) => kind == "Safe" ? new SafePackage() : null;

    public override TutorialStepBase? CreateTutorialStep(TutorialStepId index) =>
        index == TutorialStepId.SafeInfo
            ? new AssignedButtonStep(PointerKind.ArrowFromAbove)
            {
                PausesGame = false,
                FindRelatedNode = () => PopupManager.FindTopLayerPopup<SafePopup>()!.SliderArea,
            }
            : null;

    public override void SetTutorialState(UserEntity user, TutorialStepId tutorial, bool isCompleted)
    {
        if (tutorial == TutorialStepId.SafeInfo)
            user.PiggyBankEntity.SeenPiggyBankInfoPopupBefore = isCompleted;
    }

    public override void StartHandlers(MasterFeatureHandler features, BoardEntity player) => features.StartHandler(new SafeHandler());
}
