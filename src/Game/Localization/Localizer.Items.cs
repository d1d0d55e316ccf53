/*
 * Builds the keys for the texts of board items and picks the table to read them from by the number
 * of the item's feature. The public methods put a key together and pass it through FromItemTable.
 * The variant methods work the other way round: they read the set number back out of a key to
 * decide whether a second wording applies, so both sides depend on the same key format.
 */
namespace RibbonRoom;

// Names, descriptions and warnings of board items, and the second wordings that a balance can ask for.
public sealed partial class Localizer
{
    private const string SetKey = "key_itemsetid";
    /// <summary>
    /// The underscore at the end keeps the prefixes apart: "key_itemsetid12" does not start with
    /// "key_item_".
    /// </summary>
    private const string ItemKey = "key_item_";
    private const string VariantSuffix = "_B";

    /// <summary>
    /// Level 3 of set 12 gives "key_item_12_3".
    /// </summary>
    public static string GetBoardItemLocalizationKey(BoardItemData item) => $"{ItemKey}{item.SetID}_{item.Level}";

    /// <summary>An item's name, with "[0]" replaced by what the item is worth.</summary>
    public string GetLocalizedBoardItemSting(BoardItemData? item)
    {
        if (item == null)
            return "";
        var name = FromItemTable(item.FeatureID, GetBoardItemLocalizationKey(item));
        // Stays null for items without a worth, and for an event currency whose handler is not
        // available. The first keep their plain name, the latter shows the name of its set.
        int? number = item switch
        {
            BoardItemCollectable collectable => collectable.RewardAmount(),
            BoardItemCharge charge => charge.Config.ChargedCapacity,
            BoardItemEventCurrency => CurrentGame
                .Features?.GetHandler<IBoardItemCurrencyHandler>(item.FeatureID)
                ?.GetCurrencyProgressPerLevel(item.Level),
            _ => null,
        };
        // What an event's thing is worth is not known while the event isn't.
        return number != null ? name.Replace("[0]", number.ToString())
            : item is BoardItemEventCurrency ? GetLocalizedBoardItemSetSting(item)
            : name;
    }

    public string GetLocalizedBoardItemSetSting(BoardItemData item) => FromItemTable(item.FeatureID, SetKey + item.SetID);

    public string GetLocalizedBoardItemSetSting(BoardItemSetData set) => FromItemTable(set.FeatureID, SetKey + set.SetID);

    public string GetLocalizedBoardItemInfo(BoardItemSetData set) => FromItemTable(set.FeatureID, "key_info_popup_desc_" + set.SetID);

    /// <summary>
    /// A set that is not found counts as feature 0, which leads to the default table.
    /// </summary>
    public string GetLocalizedWarningDrag(int setID) => FromItemTable(FindSet(setID)?.FeatureID ?? 0, "key_warning_drag_" + setID);

    /// <summary>
    /// Feature 0 and the numbers from 200 to 9999 fall through to the default table.
    /// </summary>
    private string FromItemTable(int featureID, string key) =>
        GetLocalizedStringFromTable(
            featureID switch
            {
                >= 10_000 => GetFeatureTable(featureID),
                >= 100 and < 200 => GetDailyChallengeTable(featureID),
                >= 1 and < 100 => GetRecurringEventTable(featureID),
                _ => DefaultTable,
            },
            key
        );

    private static BoardItemSetData? FindSet(int setID) => MasterController.Instance?.MainBoardData.GetExactItemSet(setID);

    // A variant that nobody has worded reads like the original.
    private static string RetrieveVariantEntryIfExists(string key) =>
        ConfigClient.FeaturesActivated && WantsVariant(key) && LocalizedTexts.Find(key + VariantSuffix) != null ? key + VariantSuffix : key;

    /// <summary>
    /// Two fixed keys depend on the booster balance. For other keys, both the balance and the item
    /// set itself must ask for the variant.
    /// </summary>
    private static bool WantsVariant(string key)
    {
        if (key is "key_booster_description1" or "TutorialStep48")
            return CurrentGame.Balance.BalanceBoosterConfig?.AxeSplitCount == 2;

        // Both "key_itemsetid12" and "key_item_12_3" give "12". Other keys give null, which
        // TryParse rejects, so they have no variant.
        var set =
            key.StartsWith(SetKey, StringComparison.Ordinal) ? key[SetKey.Length..]
            : key.StartsWith(ItemKey, StringComparison.Ordinal) ? key[ItemKey.Length..].Split('_')[0]
            : null;
        return int.TryParse(set, out var setID)
            && CurrentGame.Balance.BalanceItemSetConfig?.UseVariantItemDictionary == true
            && FindSet(setID)?.UseVariantLocalization == true;
    }
}
