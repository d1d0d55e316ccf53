/*
 * Keeps two skill ratings, one for the XP requirement of levels and one for tasks, separately for
 * each rating group. SetSkillRatings writes both the entry of CurrentGroupId in GroupRatings and
 * the plain fields XpRating and TaskRating. The getters prefer that entry and use the plain fields
 * only while the current group has no entry.
 */
namespace RibbonRoom;

public partial class SavedTasksEntity
{
    public int XpRating;
    public int TaskRating;
    public int CurrentGroupId;
    public List<SkillRatingGroup> GroupRatings = [];

    public SkillRatingGroup? FindSkillRatingGroup(int groupId)
    {
        foreach (var rating in GroupRatings)
        {
            if (rating.GroupId == groupId)
                return rating;
        }
        return null;
    }

    public int GetSkillRatingForLevelXpRequirement() => FindSkillRatingGroup(CurrentGroupId)?.XpRating ?? XpRating;

    public int GetSkillRatingForTasks() => FindSkillRatingGroup(CurrentGroupId)?.TaskRating ?? TaskRating;

    public void SetSkillRatings(int xpRating, int taskRating)
    {
        var rating = FindSkillRatingGroup(CurrentGroupId);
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
    public void SwitchSkillRatingGroup(int newGroupId, int defaultXpRating, int defaultTaskRating)
    {
        if (newGroupId == CurrentGroupId)
            return;
        // Ratings that exist only in the plain fields are stored under the old ID first, because
        // SetSkillRatings below overwrites those fields. If neither rating is above zero, there is
        // nothing to keep.
        bool hasUnsavedRatings = FindSkillRatingGroup(CurrentGroupId) == null && (XpRating > 0 || TaskRating > 0);
        if (hasUnsavedRatings)
            GroupRatings.Add(new(CurrentGroupId, XpRating, TaskRating));
        var savedRating = FindSkillRatingGroup(newGroupId);
        // Must come before SetSkillRatings, which writes to the entry of the current group.
        CurrentGroupId = newGroupId;
        SetSkillRatings(savedRating?.XpRating ?? defaultXpRating, savedRating?.TaskRating ?? defaultTaskRating);
        string change = savedRating != null ? "restored ratings" : "initialized with defaults";
        LogManager.Log($"[BoardTaskEntity] Migrated to Group {newGroupId} - {change}: XP={XpRating}, Task={TaskRating}");
    }
}
