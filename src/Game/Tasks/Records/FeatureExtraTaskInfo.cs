/*
 * Keeps a task's event points as a list of entries looked up by feature ID, where the first match
 * counts.
 */
using System.Diagnostics.CodeAnalysis;

namespace RibbonRoom;

/// <summary>The points that running events have put on a task.</summary>
public class FeatureExtraTaskInfo
{
    public List<FeatureExtraTaskInfoItem> ExtraTaskInfoItems = [];

    public bool TryGetTaskInfoItem(int featureID, [NotNullWhen(true)] out FeatureExtraTaskInfoItem? item)
    {
        item = ExtraTaskInfoItems.Find(candidate => candidate.ID == featureID);
        return item != null;
    }

    /// <summary>
    /// True means only that an entry exists; its points may be 0, so callers also test for more
    /// than 0.
    /// </summary>
    public bool TryGetTaskInfoItemPoint(int featureID, out int point)
    {
        bool found = TryGetTaskInfoItem(featureID, out var item);
        point = item?.Point ?? 0;
        return found;
    }

    /// <summary>
    /// Takes the first positive entry, not the sum: points of 0, 5 and 3 give 5.
    /// </summary>
    public int GetTaskInfoItemPoint() => ExtraTaskInfoItems.Find(item => item.Point > 0)?.Point ?? 0;

    /// <summary>
    /// Appends without looking for an existing entry, so remove the feature's old one first to
    /// replace its points.
    /// </summary>
    public void AddExtraItem(int id, int point) => ExtraTaskInfoItems.Add(new() { ID = id, Point = point });

    public void RemoveExtraTaskItem(int id) => ExtraTaskInfoItems.RemoveAll(item => item.ID == id);
}

/// <summary>The points that a task pays to one feature.</summary>
public class FeatureExtraTaskInfoItem
{
    [RequiredContent("no event gets it")]
    public int ID;

    [RequiredContent("it brings no points")]
    public int Point;
}
