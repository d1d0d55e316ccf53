/*
 * Checks that the content of two story events, the art studio and the road trip, fits the number
 * of reward steps in their configurations. Each method is a query over all configurations of its
 * event and yields one message per mismatch.
 */
namespace Workbench;

/// <summary>Each step of an event that tells a story has its chapter.</summary>
internal static class StoryEventChecks
{
    /// <summary>
    /// Steps count from 1, as in the clip names. With five rewards and four pictures, step 5 is
    /// reported.
    /// </summary>
    [ContentCheck]
    internal static IEnumerable<string> StudioFaults() =>
        from config in ContentCheck.Configured<RecurringEventConfigItem>("orlans_art_studio_renovation_config")
        let content = RecurringEventContent.Load<ArtStudioContent>(FeatureIDs.ArtStudio, "")!
        from step in Enumerable.Range(1, config.Rewards.Count)
        where !FigureData.Get(content.Studio).Clips.ContainsKey($"TASK_{step}") || step > content.StepImages.Count
        select $"The art studio has no renovation or no picture for step {step}";

    /// <summary>
    /// The points of small prizes add up within a step, and their sum must stay below the step's
    /// own: 30 + 70 in a step of 100 is reported.
    /// </summary>
    [ContentCheck]
    internal static IEnumerable<string> RoadFaults() =>
        from config in ContentCheck.Configured<RecurringEventConfigItem>("orlans_rush_config")
        let content = RecurringEventContent.Load<RushContent>(FeatureIDs.Rush, "")!
        from fault in (IEnumerable<string>)
            [
                .. content.ChestPositionPercentages.Count == config.Rewards.Count + 1
                    ? []
                    : (string[])["needs a mark for its start and each step"],
                .. config
                    .Rewards.Where(step => (step.SupRewards ?? []).Sum(small => small.NeededPoint) >= step.NeededPoint)
                    .Select(step => $"has small prizes past the end of step {step.Id}"),
            ]
        select $"The road of the trip {fault}";
}
