/*
 * Compares event content, which each check loads once, with the Rewards of the configs that
 * ContentCheckRunner passes in from the profiles. Each reward stands for one step, so the counts
 * in content and config must fit together.
 */
namespace Workbench;

/// <summary>Checks that the art studio and the rush event have content for each of their steps.</summary>
internal static class ArtStudioAndRushChecks
{
    [ContentCheck]
    internal static IEnumerable<string> FindArtStudioErrors()
    {
        var content = RecurringEventContentReader.LoadContent<ArtStudioContent>(FeatureIDs.ArtStudio, "")!;
        // Steps count from 1, so with 5 Rewards and 4 StepImages only step 5 lacks a picture. A
        // step without clip and picture still gives one message.
        return ContentCheckRunner.FindErrorsInEachConfigProfile<RecurringEventMainConfig>("orlans_art_studio_renovation_config", config =>
            from step in Enumerable.Range(1, config.Rewards.Count)
            where !FigureData.Get(content.Studio).ClipsByName.ContainsKey($"TASK_{step}") || step > content.StepImages.Count
            select $"the art studio has no renovation or no picture for step {step}"
        );
    }

    [ContentCheck]
    internal static IEnumerable<string> FindRushErrors()
    {
        var markCount = RecurringEventContentReader.LoadContent<RushContent>(FeatureIDs.Rush, "")!.ChestPositionPercentages.Count;
        return ContentCheckRunner.FindErrorsInEachConfigProfile<RecurringEventMainConfig>("orlans_rush_config", FindErrors);

        IEnumerable<string> FindErrors(RecurringEventMainConfig config)
        {
            if (markCount != config.Rewards.Count + 1)
                yield return $"the road in events/{FeatureIDs.Rush}/event.json has {markCount} marks, but must have {config.Rewards.Count + 1}: one for the start, and one for each step";
            // An equal sum is an error too: SupRewards at 40 and 60 add up to 100, which is too
            // much for a NeededPoint of 100. A null list counts as 0.
            foreach (var step in config.Rewards)
                if ((step.SupRewards ?? []).Sum(reward => reward.NeededPoint) >= step.NeededPoint)
                    yield return $"step {step.Id} has rewards that players cannot reach: the points of its SupRewards must add up to less than its own {step.NeededPoint}";
        }
    }
}
