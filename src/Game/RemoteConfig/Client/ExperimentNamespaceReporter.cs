namespace RibbonRoom;

/// <summary>Reports the player's place in each experiment namespace when it is new or has changed.</summary>
public class ExperimentNamespaceReporter(NamespaceEntity entity)
{
    private const float PositionTolerance = 0.0001f;

    public void ReportChangedPositions()
    {
        var changed = false;
        foreach (var (name, value) in RemoteFeatures.GetNamespacePositions())
        {
            var item = entity.NamespaceEntityItems.Find(known => known.NamespaceName == name);
            if (item is not null && Math.Abs(item.NamespaceValue - value) < PositionTolerance)
                continue;
            if (item is null)
                entity.NamespaceEntityItems.Add(item = new() { NamespaceName = name });
            item.NamespaceValue = value;
            EventBus<ReportEvents.ConfigNamespaceEntered>.Raise(new(item));
            changed = true;
        }
        if (changed)
            EventBusRaiser.SaveBoard();
    }
}
