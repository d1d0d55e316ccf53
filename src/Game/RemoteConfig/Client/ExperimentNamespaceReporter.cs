namespace RibbonRoom;

/// <summary>
/// Reports the player's position in each experiment namespace, if it is new or has changed. The position is a number from 0 to 1. It
/// determines which experiments of the namespace include the player.
/// </summary>
public class ExperimentNamespaceReporter(ExperimentNamespacesEntity entity)
{
    private const float PositionTolerance = 0.0001f;

    public void ReportChangedNamespacePositions()
    {
        var hasChanges = false;
        foreach (var (name, position) in RemoteFeatures.GetExperimentNamespacePositions())
        {
            var reported = entity.NamespaceEntityItems.Find(item => item.NamespaceName == name);
            if (reported is null)
            {
                reported = new() { NamespaceName = name };
                entity.NamespaceEntityItems.Add(reported);
            }
            else if (Math.Abs(reported.NamespaceValue - position) < PositionTolerance)
                continue;
            reported.NamespaceValue = position;
            EventBus<AnalyticsEvents.ExperimentNamespaceEntered>.Raise(new(reported));
            hasChanges = true;
        }
        if (hasChanges)
            EventBusRaiser.SavePlayerData();
    }
}
