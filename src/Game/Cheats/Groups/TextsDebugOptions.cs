// Options that log texts for translators.
public sealed partial class DebugOptions
{
    private const string LocalizationMenuGroup = "20-Localization";

    /// <summary>
    /// When on, CheckItemNames drops coin items before it looks for missing names. ListItemNames
    /// does not take the switch and lists coins as well.
    /// </summary>
    [Option(LocalizationMenuGroup)]
    public bool PassCoins { get; set; }

    [Option(LocalizationMenuGroup)]
    public void CheckLocalizationCurrentBoard() => ItemNameCheats.CheckItemNames(PassCoins);

    [Option(LocalizationMenuGroup)]
    public void MapLocalizationCurrentBoard() => ItemNameCheats.ListItemNames();
}
