using VevazAzovaz.RecurringEvents;

namespace Workbench;

/// <summary>Each step of an event that tells a story has its chapter.</summary>
internal static class StoryEventChecks
{
    [ContentCheck]
    internal static IEnumerable<string> StudioFaults() =>
        from config in EnergyEventChecks.Configured<VeskRecurringEventConfigItem>("orlans_art_studio_renovation_config")
        let content = RecurringEventContent.Load<OrlansArtStudioRenovationAddressable>(config.ID, "")!
        from step in Enumerable.Range(1, config.Rewards.Count)
        where !FigureData.Get(content.Studio).Clips.ContainsKey($"TASK_{step}") || step > content.StepImages.Count
        select $"The art studio has no renovation or no picture for step {step}";
}
