/*
 * Stores skill ratings by group and keeps XpRating and TaskRating equal to the last pair written
 * for the current group. The getters look for the current group's entry first and use those two
 * fields if it has none. A switch saves the old group, moves CurrentGroupId and lets
 * SetSkillRatingsInCurrentRatingGroup write the new pair to both places.
 */
namespace RibbonRoom;

public partial class SavedTasksEntity
{
    /// <summary>
    /// A linear search that returns the first match, or null for a group that has no entry yet.
    /// </summary>
    public SkillRatingsInRatingGroup? FindSkillRatingsInRatingGroup(int groupId)
    {
        foreach (var rating in GroupRatings)
        {
            if (rating.GroupId == groupId)
                return rating;
        }
        return null;
    }

    public int GetSkillRatingForXp() => FindSkillRatingsInRatingGroup(CurrentGroupId)?.XpRating ?? XpRating;

    public int GetSkillRatingForTasks() => FindSkillRatingsInRatingGroup(CurrentGroupId)?.TaskRating ?? TaskRating;

    public void SetSkillRatingsInCurrentRatingGroup(int xpRating, int taskRating)
    {
        var rating = FindSkillRatingsInRatingGroup(CurrentGroupId);
        if (rating == null)
        {
            GroupRatings.Add(new(CurrentGroupId, xpRating, taskRating));
        }
        else
        {
            rating.XpRating = xpRating;
            rating.TaskRating = taskRating;
        }
        XpRating = xpRating;
        TaskRating = taskRating;
    }

    /// <summary>
    /// Switches to another group of skill ratings. The ratings of the old group are kept, in case the config selects this group again.
    /// </summary>
    public void SwitchToSkillRatingGroup(int newGroupId, int defaultXpRating, int defaultTaskRating)
    {
        if (newGroupId == CurrentGroupId)
            return;
        // Must be worked out before CurrentGroupId changes, or the old ratings would be filed
        // under the new group. Ratings of 0 and 0 count as not set.
        bool hasUnsavedRatings = FindSkillRatingsInRatingGroup(CurrentGroupId) == null && (XpRating > 0 || TaskRating > 0);
        if (hasUnsavedRatings)
            GroupRatings.Add(new(CurrentGroupId, XpRating, TaskRating));
        // Null for a group without an entry, which then starts from the defaults: with 500 and 300
        // as defaults, the entry added for it holds 500 and 300.
        var savedRating = FindSkillRatingsInRatingGroup(newGroupId);
        CurrentGroupId = newGroupId;
        SetSkillRatingsInCurrentRatingGroup(savedRating?.XpRating ?? defaultXpRating, savedRating?.TaskRating ?? defaultTaskRating);
        string change = savedRating != null ? "restored ratings" : "initialized with defaults";
        LogManager.Log($"[BoardTaskEntity] Migrated to Group {newGroupId} - {change}: XP={XpRating}, Task={TaskRating}");
    }
}
