/*
 * Plays the part of the running features in rule tests: a test fills the handler list, lookups
 * search it by type or ID, and board week lookups find nothing.
 */
namespace RulesTests;

/// <summary>The features that a test has started.</summary>
internal sealed class FakeFeatures : IRunningFeatures, IBoardWeeks
{
    public List<object> Handlers { get; } = [];

    public IBoardWeeks BoardWeeks => this;

    public T? GetHandler<T>()
        where T : class => Handlers.OfType<T>().FirstOrDefault();

    /// <summary>
    /// The first handler with the ID decides: if it is not a T, the result is null, even when a
    /// later one would match both.
    /// </summary>
    public T? GetHandler<T>(int featureID)
        where T : class => Handlers.OfType<IFeatureHandler>().FirstOrDefault(handler => handler.ID == featureID) as T;

    public T? FindRecurringEvent<T>(int eventId)
        where T : class => GetHandler<T>(eventId);

    public List<T> GetHandlers<T>() => [.. Handlers.OfType<T>()];

    /// <summary>
    /// The loop runs over a new list, so a callback may change Handlers.
    /// </summary>
    public void NotifyFeatures<T>(string callName, Action<T> notify) => GetHandlers<T>().ForEach(notify);

    public BoardItemSetData? FindItemSetOfFeatureWithoutConfig(int itemSetId) => null;

    public BoardWeekConfig? FindWeekConfig(int boardWeekId) => null;

    public BoardWeekBoardData? LoadBoardData(int boardWeekId) => null;

    public void AddSpawnerConfigs(ItemConfigRegistry registry) { }
}
