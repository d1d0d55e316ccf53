using System.Globalization;

namespace RibbonRoom;

/// <summary>Energy drops hammers, and each breaks one tile of a wall. Five walls later the case is solved.</summary>
public partial class GuessWhoHandler(BoardEntity boardEntity, RecurringEventConfigItem config, GuessWhoExtraConfigItem extraConfig)
    : EnergyEventHandler<GuessWhoContent>(boardEntity, config, extraConfig.SpawnerList, extraConfig.ConversionData)
{
    /// <summary>Read afresh: a restart inside the game makes a new record.</summary>
    public GuessWhoExtraEntity GuessWhoExtraEntity => boardEntity.FeatureEntity!.GuessWhoExtraEntity ??= new();

    public override Sprite? GetEventCurrencySprite() => Content.HammerSprite;

    /// <summary>The clue that a wall gives.</summary>
    public Sprite? GetEvidenceSprite(int step) => Content.GetEvidenceSprite(extraConfig.UseChapter, step);

    public override string GetScrollableFeatureParams(int point)
    {
        var found = TileArea.GetCountFoundItems();
        return string.Join("_", Content.CodeName, GetEventCurrencyAmount(), found, TileArea.Items.Count - found, Step);
    }

    protected override void CountEnergy(EnergyConsumeResult spent)
    {
        var hammers = (extraConfig.HammerProbability ?? []).Spend(
            spent.EnergyConsumeAmount,
            ref GuessWhoExtraEntity.SpawnerEnergyConsumeAmount
        );
        if (hammers < 1)
            return;
        IncreaseEventCurrency(hammers, FromBoard);
        (StripIcon as GuessWhoIcon)?.ShowHammers(hammers, spent.Place);
    }

    private static string GetPickCoordinateString(TileArea area, Coordinate at) =>
        string.Create(CultureInfo.InvariantCulture, $$"""{"X":"{{at.x}}/{{area.Col}}","Y":"{{at.y}}/{{area.Row}}"}""");
}
