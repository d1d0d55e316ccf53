namespace RibbonRoom;

/// <summary>One feature at work. The master handler ticks it until it is removed.</summary>
public abstract partial class FeatureHandlerBase : IFeatureHandler
{
    private MasterFeatureHandler _masterFeatureHandler = null!;

    /// <summary>The number by which saves, items and the calendar know it. A feature that they don't know is given one as it starts.</summary>
    public int ID { get; set; }

    /// <summary>Others find a handler only once this is set.</summary>
    public bool IsInitialized { get; set; }

    /// <summary>Asks for one call of <see cref="OnBoardInitialized"/>.</summary>
    public bool NeedsInitializedBoard { get; set; }

    /// <summary>Whether the player can have now what it offers.</summary>
    public virtual bool IsActive => IsInitialized;

    /// <summary>Decides whether it runs.</summary>
    public virtual void Initialize() => IsInitialized = true;

    public virtual void UpdateFeature() { }

    /// <summary>Called instead of <see cref="Initialize"/> when the configuration has switched the feature off.</summary>
    public virtual void OnDisabledByConfig() { }

    /// <summary>A new local day has begun, on whichever board the player stands. What can be had once a day begins anew here.</summary>
    /// <param name="daysMissed">The whole days that went by since; 0 for who is here, or comes back, on the day after.</param>
    public virtual void OnNewDay(int daysMissed) { }

    public virtual void OnLevelUp() { }

    public virtual void OnBoardInitialized() { }

    public virtual void OnTutorialFinished() { }

    public virtual void RemoveFeature() => _masterFeatureHandler.RemoveHandler(ID);

    public void SetMasterFeatureHandler(MasterFeatureHandler masterFeatureHandler) => _masterFeatureHandler = masterFeatureHandler;

    protected MasterFeatureHandler GetMasterFeatureHandler() => _masterFeatureHandler;

    protected static void SaveBoard() => EventBusRaiser.SaveBoard();
}
