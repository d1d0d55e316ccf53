namespace RibbonRoom;

/// <summary>Rates the player's skill after each level, so that tasks fit the player.</summary>
public interface ISkillRatingService
{
    /// <summary>
    /// Requests new ratings. The callback is called once, in a later frame, with the response or with null if there is none.
    /// </summary>
    void RequestRatings(SkillRatingRequest request, Action<SkillRatingResponse?> callback);
}

/// <summary>The statistics of one completed level. The rating service defines the names of the members.</summary>
public record SkillRatingRequest(
    string corvane_id,
    int level,
    int level_xp,
    int task_version,
    double duration,
    double gem_average,
    int task_tier,
    int xp_tier,
    int task_count,
    int k_factor,
    int group_id
);

/// <summary>The response of the rating service. The error is empty on success.</summary>
public record SkillRatingResponse(double xpRating, double taskRating, string? error);
