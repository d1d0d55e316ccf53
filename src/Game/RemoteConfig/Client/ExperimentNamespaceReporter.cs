namespace RibbonRoom;

/// <summary>
/// Reports the player's position in each experiment namespace, if it is new or has changed. The position, from 0 to 1, determines which
/// experiments include the player.
/// </summary>
public class ExperimentNamespaceReporter(ExperimentNamespacesEntity entity)
{
    private const float NamespacePositionTolerance = 0.0001f;

    public void ReportChangedPlayerPositionsInNamespaces()
    {
        var hasChanges = false;
        foreach (var (name, position) in RemoteFeatures.GetPlayerPositionsInExperimentNamespaces())
        {
            var reported = entity.NamespaceEntityItems.Find(item => item.NamespaceName == name);
            if (reported is null)
            {
                reported = new() { NamespaceName = name };
                entity.NamespaceEntityItems.Add(reported);
            }
            else if (Math.Abs(reported.NamespaceValue - position) < NamespacePositionTolerance)
                continue;
            reported.NamespaceValue = position;
            EventBus<AnalyticsEvents.ExperimentNamespaceEntered>.Raise(new(reported));
            hasChanges = true;
        }
        if (hasChanges)
            EventBusRaiser.SavePlayerData();
    }
}
