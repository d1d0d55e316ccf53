namespace RibbonRoom;

/// <summary>Reports the player's position in each experiment namespace when it is new or has changed.</summary>
public class ExperimentNamespaceReporter(ExperimentNamespacesEntity entity)
{
    private const float PositionTolerance = 0.0001f;

    public void ReportChangedNamespacePositions()
    {
        var hasChanges = false;
        foreach (var (name, position) in RemoteFeatures.GetExperimentNamespacePositions())
        {
            var reported = entity.NamespaceEntityItems.Find(item => item.NamespaceName == name);
            if (reported is not null && Math.Abs(reported.NamespaceValue - position) < PositionTolerance)
                continue;
            if (reported is null)
            {
                reported = new() { NamespaceName = name };
                entity.NamespaceEntityItems.Add(reported);
            }
            reported.NamespaceValue = position;
            EventBus<AnalyticsEvents.ExperimentNamespaceEntered>.Raise(new(reported));
            hasChanges = true;
        }
        if (hasChanges)
            EventBusRaiser.SavePlayerData();
    }
}
