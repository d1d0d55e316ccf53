namespace RibbonRoom;

/// <summary>
/// A feature with a folder of its own. It brings handlers, and the rest of the game finds it through the interfaces that
/// these implement.
/// </summary>
public abstract class GameFeature
{
    /// <summary>Its name in the setting <c>OnlyFeatures</c>.</summary>
    public virtual string Name => GetType().Name.Replace("Feature", "");

    /// <summary>Remote records that only this feature reads.</summary>
    public virtual IEnumerable<RemoteFeature> RemoteConfigs => [];

    /// <summary>What it sells for money: the package of that kind in <c>content/shop/packages.json</c>, if it is one of its own.</summary>
    public virtual ShopBasePackage? CreatePackage(string kind) => null;

    /// <summary>The step of the tutorial with that number, if it is one of its own.</summary>
    public virtual TutorialStepBase? CreateTutorialStep(TutorialStepId index) => null;

    /// <summary>The things that it ships with for the main board.</summary>
    public virtual IEnumerable<BoardItemSetData> ReadItemSets() => [];

    /// <summary>The game does not know yet whether it runs.</summary>
    public virtual bool IsWaitingForConfig => false;

    /// <summary>For testers: what it remembers of a lesson besides the lesson itself.</summary>
    public virtual void SetTutorialState(UserEntity user, TutorialStepId tutorial, bool isCompleted) { }

    /// <summary>
    /// Creates the handlers and gives them to <see cref="MasterFeatureHandler.StartHandler"/>. Called with the player's record at every
    /// start.
    /// </summary>
    public abstract void StartHandlers(MasterFeatureHandler features, BoardEntity player);
}
