namespace RibbonRoom;

/// <summary>A feature with its own folder. The rest of the game finds its handlers through their interfaces.</summary>
public abstract class GameFeature
{
    /// <summary>The name of the feature in the setting <c>OnlyFeatures</c>.</summary>
    public virtual string Name => GetType().Name.Replace("Feature", "");

    /// <summary>The remote configs that only this feature reads.</summary>
    public virtual IEnumerable<RemoteFeature> RemoteConfigs => [];

    /// <summary>
    /// Creates a shop package of the given kind. Returns null if the kind belongs to another feature.
    /// </summary>
    public virtual ShopPackage? CreateShopPackage(string packageKind) => null;

    /// <summary>Returns null if the step belongs to another feature.</summary>
    public virtual TutorialStepBase? CreateTutorialStep(TutorialStepId stepId) => null;

    /// <summary>Reads the feature's built-in item sets for the main board.</summary>
    public virtual IEnumerable<BoardItemSetData> ReadBuiltInItemSets() => [];

    /// <summary>True if the game does not know yet whether the feature is enabled.</summary>
    public virtual bool IsWaitingForConfig => false;

    /// <summary>For testers: changes what the feature saves about a tutorial.</summary>
    public virtual void SetTutorialCompleted(UserEntity user, TutorialStepId tutorial, bool isCompleted) { }

    /// <summary>Creates the handlers and passes them to <see cref="FeatureManager.StartHandler"/> when the save is loaded.</summary>
    public abstract void StartHandlers(FeatureManager features, PlayerSave player);
}
