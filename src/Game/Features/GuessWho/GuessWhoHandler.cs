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

    public override string GetReportedProgress(int gainedPoints)
    {
        var found = TileArea.GetFoundItemCount();
        return string.Join("_", Content.CodeName, GetEventCurrencyAmount(), found, TileArea.Items.Count - found, Step);
    }

    protected override void OnSpawnerEnergySpent(SpawnerTap spent)
    {
        var hammers = (extraConfig.HammerProbability ?? []).RollDropCount(
            spent.EnergyCost,
            ref GuessWhoExtraEntity.SpawnerEnergyConsumeAmount
        );
        if (hammers < 1)
            return;
        AddEventCurrency(hammers, GrantedBySpawnerReason);
        (TaskStripIcon as GuessWhoIcon)?.ShowHammers(hammers, spent.SpawnerCoordinate);
    }

    private static string GetReportedPosition(GuessWhoTileArea area, Coordinate at) =>
        string.Create(CultureInfo.InvariantCulture, $$"""{"X":"{{at.x}}/{{area.ColumnCount}}","Y":"{{at.y}}/{{area.RowCount}}"}""");
}
