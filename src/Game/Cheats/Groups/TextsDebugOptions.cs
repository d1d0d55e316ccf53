// Options that log texts for translators.
public sealed partial class DebugOptions
{
    private const string LocalizationGroup = "20-Localization";

    [Option(LocalizationGroup)]
    public bool PassCoins { get; set; }

    [Option(LocalizationGroup)]
    public void CheckLocalizationCurrentBoard() => TextCheats.CheckItemNames(PassCoins);

    [Option(LocalizationGroup)]
    public void MapLocalizationCurrentBoard() => TextCheats.ListItemNames();
}
