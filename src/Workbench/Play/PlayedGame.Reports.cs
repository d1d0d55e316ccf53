namespace Workbench;

public partial class PlayedGame
{
    /// <summary>What the game reports; null while nobody listens, as in a player's game.</summary>
    public ReportJournal? Journal { get; private set; }

    /// <summary>From the next start on somebody listens.</summary>
    public ReportJournal KeepJournal()
    {
        Journal ??= new();
        HandOverJournal();
        return Journal;
    }

    protected override void OnBoot() => HandOverJournal();

    private void HandOverJournal()
    {
        if (Journal is { } journal)
            FirebaseController.PlatformReports = () => journal;
    }
}
