using System.Globalization;

namespace VevazAzovaz.RecurringEvents;

/// <summary>Energy drops hammers, and each breaks one tile of a wall. Five walls later the case is solved.</summary>
public sealed partial class GuessWhoHandler(
    BoardEntity boardEntity,
    RecurringEventConfig<GuessWhoAddressable> config,
    VeskGuessWhoExtraConfigItem extraConfig
) : EnergyEventHandler<GuessWhoAddressable>(boardEntity, config, extraConfig.SpawnerList, extraConfig.ConversionData)
{
    /// <summary>Read afresh: a restart inside the game makes a new record.</summary>
    public GuessWhoExtraEntity GuessWhoExtraEntity => boardEntity.FeatureEntity!.GuessWhoExtraEntity ??= new();

    public override Sprite? GetEventCurrencySprite() => Content.HammerSprite;

    public override void Disable()
    {
        base.Disable();
        boardEntity.FeatureEntity?.GuessWhoExtraEntity = null;
    }

    /// <summary>The clue that a wall gives.</summary>
    public Sprite? GetEvidenceSprite(int step) => Content.GetEvidenceSprite(extraConfig.UseChapter, step);

    public override string GetScrollableFeatureParams(int point)
    {
        var found = TileArea.GetCountFoundItems();
        return string.Join("_", Content.CodeName, GetEventCurrencyAmount(), found, TileArea.Items.Count - found, Step);
    }

    protected override void CreateEntity()
    {
        base.CreateEntity();
        boardEntity.FeatureEntity!.GuessWhoExtraEntity = new();
    }

    protected override void ResetEntity()
    {
        base.ResetEntity();
        boardEntity.FeatureEntity!.GuessWhoExtraEntity = new();
    }

    /// <summary>Energy is counted unit by unit: at the exact counts of the table a hammer may drop, and the count begins anew.</summary>
    protected override void CountEnergy(EnergyConsumeResult spent)
    {
        if (extraConfig.HammerProbability is not { Length: > 0 } table)
            return;
        var (count, hammers) = (GuessWhoExtraEntity.SpawnerEnergyConsumeAmount, 0);
        var last = table.Max(row => row.EnergyConsumeAmount);
        for (var i = 0; i < spent.EnergyConsumeAmount; i++)
        {
            count++;
            var hasDropped =
                Array.Find(table, row => row.EnergyConsumeAmount == count) is { } chance
                && Math.Max(float.Epsilon, Rng.Value) <= chance.Probability;
            if (hasDropped)
                hammers++;
            // Past the last row none could ever drop.
            if (hasDropped || count >= last)
                count = 0;
        }
        GuessWhoExtraEntity.SpawnerEnergyConsumeAmount = count;
        if (hammers < 1)
            return;
        IncreaseEventCurrency(hammers, FromBoard, updateBoardIcon: false);
        EventBus<RecurringEvent.GuessWhoGainHammerAnimation>.Raise(new(hammers, spent.Place));
    }

    private static string GetPickCoordinateString(TileArea area, Coordinate at) =>
        string.Create(CultureInfo.InvariantCulture, $$"""{"X":"{{at.x}}/{{area.Col}}","Y":"{{at.y}}/{{area.Row}}"}""");
}
