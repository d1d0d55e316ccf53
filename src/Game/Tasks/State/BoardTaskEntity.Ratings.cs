/*
 * Keeps one pair of ratings per group, with XpRating and TaskRating as a copy of the current
 * group's pair. Reads prefer the group's entry and fall back on the copy, while SetActiveRatings
 * writes both. SwitchRatingGroup stores the old pair, changes CurrentGroupId and then writes
 * through SetActiveRatings, in that order.
 */
namespace RibbonRoom;

public partial class BoardTaskEntity
{
    public GroupRatingData? GetRatingForGroup(int groupId)
    {
        foreach (var rating in GroupRatings)
        {
            if (rating.GroupId == groupId)
                return rating;
        }
        return null;
    }

    public int GetActiveXpRating() => GetRatingForGroup(CurrentGroupId)?.XpRating ?? XpRating;

    public int GetActiveTaskRating() => GetRatingForGroup(CurrentGroupId)?.TaskRating ?? TaskRating;

    public void SetActiveRatings(int xpRating, int taskRating)
    {
        if (GetRatingForGroup(CurrentGroupId) is { } rating)
            (rating.XpRating, rating.TaskRating) = (xpRating, taskRating);
        else
            GroupRatings.Add(new(CurrentGroupId, xpRating, taskRating));
        (XpRating, TaskRating) = (xpRating, taskRating);
    }

    /// <summary>The old group's ratings are kept for a later return.</summary>
    public void SwitchRatingGroup(int newGroupId, int defaultXpRating, int defaultTaskRating)
    {
        if (newGroupId == CurrentGroupId)
            return;
        // Ratings without an entry are stored while CurrentGroupId still names their group. If
        // both are zero there is nothing to keep.
        if (GetRatingForGroup(CurrentGroupId) == null && (XpRating > 0 || TaskRating > 0))
            GroupRatings.Add(new(CurrentGroupId, XpRating, TaskRating));
        var known = GetRatingForGroup(newGroupId);
        CurrentGroupId = newGroupId;
        // Writes to the new group, as CurrentGroupId has already changed; a group without an entry
        // gets one here.
        SetActiveRatings(known?.XpRating ?? defaultXpRating, known?.TaskRating ?? defaultTaskRating);
        string how = known != null ? "restored ratings" : "initialized with defaults";
        LogManager.Log($"[BoardTaskEntity] Migrated to Group {newGroupId} - {how}: XP={XpRating}, Task={TaskRating}");
    }
}
