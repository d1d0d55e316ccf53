namespace RibbonRoom;

/// <summary>The logic of a running feature. The <see cref="FeatureManager"/> updates it until it is removed.</summary>
public abstract partial class FeatureHandlerBase : IFeatureHandler
{
    private FeatureManager _featureManager = null!;

    /// <summary>
    /// The id of the feature in saves, items and the calendar. A feature without a fixed id gets a generated one when it starts.
    /// </summary>
    public int ID { get; set; }

    /// <summary>
    /// True if the feature has everything that it needs to run, such as its config and content. Only then can other classes find its handler.
    /// </summary>
    public bool IsAvailable { get; protected set; }

    /// <summary>Set to true to get one call of <see cref="OnBoardInitialized"/>.</summary>
    public bool IsWaitingForBoardInitialization { get; set; }

    /// <summary>True if the player can use the feature now.</summary>
    public virtual bool IsActive => IsAvailable;

    /// <summary>Starts the feature. An override can leave the feature stopped if its conditions are not met.</summary>
    public virtual void Initialize() => IsAvailable = true;

    public virtual void UpdateFeature() { }

    /// <summary>Called instead of <see cref="Initialize"/> if the remote config has disabled the feature.</summary>
    public virtual void OnDisabledByConfig() { }

    /// <summary>Called when a new local day has begun, on any board.</summary>
    /// <param name="daysMissed">The number of whole days that the player has missed; 0 if the player was here yesterday.</param>
    public virtual void OnNewDay(int daysMissed) { }

    /// <summary>
    /// Called when a part of the week has ended, after the next run of each event was scheduled. The calendar divides each week into parts
    /// with different events.
    /// </summary>
    public virtual void OnCalendarWeekPartEnded() { }

    /// <summary>Called when the player has reached a new level and has closed the level-up popup.</summary>
    public virtual void OnLevelUp() { }

    public virtual void OnBoardInitialized() { }

    public virtual void OnTutorialFinished() { }

    public virtual void RemoveFeatureHandler() => _featureManager.RemoveHandler(ID);

    public void SetFeatureManager(FeatureManager featureManager) => _featureManager = featureManager;

    protected FeatureManager GetFeatureManager() => _featureManager;

    protected static void SavePlayerData() => EventRaiser.RequestPlayerDataSave();
}
