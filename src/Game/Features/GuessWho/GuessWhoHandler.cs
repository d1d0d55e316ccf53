using System.Globalization;

namespace RibbonRoom;

/// <summary>
/// The Guess Who event. Spent energy gives hammers, and each hammer breaks one tile of a wall. When the items behind all walls are found,
/// the case is solved.
/// </summary>
public partial class GuessWhoHandler(BoardEntity boardEntity, RecurringEventConfigItem config, GuessWhoExtraConfigItem extraConfig)
    : EnergyEventHandler<GuessWhoContent>(boardEntity, config, extraConfig.SpawnerList, extraConfig.ConversionData)
{
    /// <summary>Always read from the save, because each run of the event creates a new entity.</summary>
    public GuessWhoExtraEntity GuessWhoExtraEntity => boardEntity.FeatureEntity!.GuessWhoExtraEntity ??= new();

    public override Sprite? GetEventCurrencySprite() => Content.HammerSprite;

    /// <summary>Returns the picture of the clue for a wall.</summary>
    public Sprite? GetEvidenceSprite(int step) => Content.GetEvidenceSprite(extraConfig.UseChapter, step);

    public override string GetProgressForReports(int gainedPoints)
    {
        var found = TileArea.GetFoundItemCount();
        return string.Join("_", Content.CodeName, GetEventCurrencyAmount(), found, TileArea.Items.Count - found, CurrentStepNumber);
    }

    protected override void OnSpawnerEnergySpent(SpawnerTap tap)
    {
        var hammers = (extraConfig.HammerProbability ?? []).RollDropCount(
            tap.EnergyCost,
            ref GuessWhoExtraEntity.SpawnerEnergyConsumeAmount
        );
        if (hammers < 1)
            return;
        AddEventCurrency(hammers, SpawnerGrantReason);
        (TaskStripIcon as GuessWhoIcon)?.FlyHammersFromSpawner(hammers, tap.SpawnerCoordinate);
    }

    private static string FormatTilePositionForReport(GuessWhoTileArea area, Coordinate tilePosition) =>
        string.Create(
            CultureInfo.InvariantCulture,
            $$"""{"X":"{{tilePosition.x}}/{{area.ColumnCount}}","Y":"{{tilePosition.y}}/{{area.RowCount}}"}"""
        );
}
