using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// The Guess Who event. Spent energy gives hammers, and each hammer breaks one tile of a wall. When the items behind all walls are found,
/// the case is solved.
/// </summary>
public partial class GuessWhoHandler(PlayerSave playerSave, RecurringEventMainConfig config, GuessWhoWallsAndHammersConfig extraConfig)
    : RecurringEventHandlerWithOwnCurrency<GuessWhoContent>(playerSave, config, extraConfig.SpawnerList, extraConfig.ConversionData)
{
    /// <summary>Not cached, because each run of the event creates a new entity.</summary>
    public GuessWhoExtraEntity SavedGuessWho => playerSave.FeatureEntity!.GuessWhoExtraEntity ??= new();

    public override Sprite? GetEventCurrencySprite() => Content.HammerSprite;

    private int StoryChapterNumber => CurrentRun.Schedule.StoryChapterNumber is var scheduled and > 0 ? scheduled : extraConfig.UseChapter;

    public Sprite? GetEvidenceSprite(int wallNumber) => Content.GetEvidenceSprite(StoryChapterNumber, wallNumber);

    public override string GetProgressForAnalytics(int gainedPoints)
    {
        var found = CurrentWall.GetFoundItemCount();
        return string.Join(
            "_",
            Content.CodeName,
            GetEventCurrencyAmount(),
            found,
            CurrentWall.Items.Count - found,
            Progress.CurrentStepNumber
        );
    }

    protected override void OnSpawnerEnergySpent(SpawnerTap tap)
    {
        var hammers = (extraConfig.HammerProbability ?? []).RollDropCount(tap.EnergyCost, ref SavedGuessWho.SpawnerEnergyConsumeAmount);
        if (hammers < 1)
            return;
        AddEventCurrency(hammers, SpawnerCurrencyReasonForAnalytics);
        EventBus<RecurringEvent.EventItemsDroppedBySpawner>.Raise(new(ID, hammers, tap.SpawnerCoordinate));
    }

    private static string FormatTilePositionForReport(GuessWhoWall wall, Coordinate tilePosition) =>
        string.Create(
            CultureInfo.InvariantCulture,
            $$"""{"X":"{{tilePosition.x}}/{{wall.ColumnCount}}","Y":"{{tilePosition.y}}/{{wall.RowCount}}"}"""
        );
}
