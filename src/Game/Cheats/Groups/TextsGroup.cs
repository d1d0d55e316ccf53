// Reports for translators.
public sealed partial class DebugOptions
{
    private const string Localization = "20-Localization";

    /// <summary>
    /// Read at the moment the check is pressed, so flipping the switch logs nothing by itself.
    /// </summary>
    [Option(Localization)]
    public bool PassCoins { get; set; }

    [Option(Localization)]
    public void CheckLocalizationCurrentBoard() => TextCheats.CheckItemNames(PassCoins);

    [Option(Localization)]
    public void MapLocalizationCurrentBoard() => TextCheats.ListItemNames();
}
