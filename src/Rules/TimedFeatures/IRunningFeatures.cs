namespace RibbonRoom;

/// <summary>Gives rules access to the running features. They find a feature by an interface and don't know its class.</summary>
public interface IRunningFeatures
{
    IBoardWeeks BoardWeeks { get; }

    /// <summary>Returns the first available feature of this type, or null.</summary>
    T? GetHandler<T>()
        where T : class;

    /// <summary>Returns the feature with this id if it is available and of this type, or else null.</summary>
    T? GetHandler<T>(int featureID)
        where T : class;

    /// <summary>
    /// Returns the recurring event with this id, even if it is not available because no run is in progress. Returns null if there is no such
    /// event.
    /// </summary>
    T? FindRecurringEvent<T>(int eventId)
        where T : class;

    /// <summary>Returns all available features of this type.</summary>
    List<T> GetHandlers<T>();

    /// <summary>If one feature fails, the others are still called.</summary>
    /// <param name="callName">The name of the call in the log.</param>
    void NotifyFeatures<T>(string callName, Action<T> notify);

    /// <summary>Returns an item set of a feature whose config is missing, or null.</summary>
    BoardItemSetData? FindItemSetOfFeatureWithoutConfig(int itemSetId);
}

/// <summary>The events with a board of their own.</summary>
public interface IBoardWeeks
{
    BoardWeekConfig? FindWeekConfig(int boardWeekId);

    /// <summary>Returns null if the content of the event is missing.</summary>
    BoardWeekBoardData? LoadBoardData(int boardWeekId);

    /// <summary>Adds the spawner configs of all loaded event boards. Also called when the balance config is read again.</summary>
    void AddSpawnerConfigs(ItemConfigRegistry registry);
}
