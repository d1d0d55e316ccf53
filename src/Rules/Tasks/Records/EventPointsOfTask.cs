using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>The points that running events have added to a task.</summary>
public class EventPointsOfTask
{
    public List<FeaturePointsGrantedByTask> ExtraTaskInfoItems = [];

    public bool TryFindEntryOfFeature(int featureID, [NotNullWhen(true)] out FeaturePointsGrantedByTask? entry)
    {
        entry = ExtraTaskInfoItems.Find(candidate => candidate.ID == featureID);
        return entry != null;
    }

    public bool TryGetPointsOfFeature(int featureID, out int points)
    {
        bool found = TryFindEntryOfFeature(featureID, out var item);
        points = item?.Point ?? 0;
        return found;
    }

    /// <summary>Returns 0 if the task grants no points for the feature.</summary>
    public int GetPointsOfFeature(int featureID) => ExtraTaskInfoItems.Find(item => item.ID == featureID)?.Point ?? 0;

    public int GetPointsOfFirstFeatureWithPoints() => ExtraTaskInfoItems.Find(item => item.Point > 0)?.Point ?? 0;

    public void AddPoints(int featureId, int points) => ExtraTaskInfoItems.Add(new() { ID = featureId, Point = points });

    public void RemovePoints(int featureId) => ExtraTaskInfoItems.RemoveAll(item => item.ID == featureId);
}

/// <summary>The points that a task grants for one feature.</summary>
public class FeaturePointsGrantedByTask
{
    [RequiredContent("no event gets these points")]
    public int ID;

    [RequiredContent("the task gives no event points")]
    public int Point;
}
