/*
 * Compares the current namespace values with those stored in the entity, raises an event for each
 * difference, and saves once after the loop.
 */
namespace RibbonRoom;

/// <summary>Reports the player's place in each experiment namespace when it is new or has changed.</summary>
public class NamespaceHandler(NamespaceEntity entity)
{
    /// <summary>
    /// With 0.5 stored, 0.50004 counts as unchanged and is not stored; 0.5002 is reported.
    /// </summary>
    private const float TOLERANCE = 0.0001f;

    public void TrySendReports()
    {
        var changed = false;
        foreach (var (name, value) in RemoteFeatures.GetNamespaceValues())
        {
            var item = entity.NamespaceEntityItems.Find(known => known.NamespaceName == name);
            if (item is not null && Math.Abs(item.NamespaceValue - value) < TOLERANCE)
                continue;
            if (item is null)
                entity.NamespaceEntityItems.Add(item = new() { NamespaceName = name });
            // Set before the event is raised, because the event carries this item.
            item.NamespaceValue = value;
            EventBus<ReportEvent.NamespaceEnter>.Raise(new(item));
            changed = true;
        }
        if (changed)
            EventBusRaiser.SaveBoard();
    }
}
