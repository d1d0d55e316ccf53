namespace RibbonRoom;

/// <summary>The safe: completed tasks fill it with gems, and the player pays money to open it.</summary>
public sealed class GemSafeFeature : GameFeature
{
    public static readonly RemoteFeature<SafeConfig> RemoteConfig = new("orlans_safe_config");

    /// <summary>If not 0, the offer to open a full safe ends after a day.</summary>
    public static readonly RemoteFeature<int> FullSafeExpiryMode = new("orlen_safe_version");

    public override string Name => "Safe";

    public override IEnumerable<RemoteFeature> RemoteConfigs => [RemoteConfig, FullSafeExpiryMode];

    public override ShopPackage? CreateShopPackage(string packageKind) => packageKind == "Safe" ? new GemSafePackage() : null;

    public override TutorialStepBase? CreateTutorialStep(TutorialStepId stepId) =>
        stepId == TutorialStepId.SafeInfo
            ? new ButtonSetByCallerTutorialStep(TutorialHandOrArrow.ArrowFromAbove)
            {
                PausesGame = false,
                FindOtherNodeToHighlight = () => PopupManager.FindPopupInTopLayer<GemSafePopup>()!.SliderArea,
            }
            : null;

    public override void SetTutorialCompleted(UserEntity user, TutorialStepId tutorial, bool isCompleted)
    {
        if (tutorial == TutorialStepId.SafeInfo)
            user.PiggyBankEntity.SeenPiggyBankInfoPopupBefore = isCompleted;
    }

    public override void StartHandlers(FeatureManager features, PlayerSave player) => features.StartHandler(new GemSafeHandler());
}
