/*
 * Builds text keys from an item's set and level and looks them up in the table that matches the
 * item's feature ID. Names then get their amount filled in, from the item itself or, for event
 * currency, from the handler of the running event. The lookup goes through
 * GetLocalizedStringFromTable, which first calls GetKeyOfTextToShow here, so a key may be swapped
 * for its "_B" variant before any table is searched.
 */
namespace RibbonRoom;

// The names, descriptions and warnings of board items.
public sealed partial class Localizer
{
    private const string ItemSetNameTextKeyPrefix = "key_itemsetid";
    private const string ItemNameTextKeyPrefix = "key_item_";
    private const string TextVariantKeySuffix = "_B";

    /// <summary>
    /// Set 12 at level 3 gives "key_item_12_3". FindItemSetIdInTextKey parses this format back, so
    /// change both together.
    /// </summary>
    public static string GetItemNameTextKey(BoardItemData item) => $"{ItemNameTextKeyPrefix}{item.SetID}_{item.Level}";

    /// <summary>Returns an item's name. "[0]" in the name is replaced by the amount that the item grants.</summary>
    public string GetItemName(BoardItemData? item)
    {
        if (item == null)
            return "";
        var name = GetTextFromFeatureTable(item.FeatureID, GetItemNameTextKey(item));
        // This must come before the switch, because the amount depends on the running event and
        // not on the item alone.
        if (item is EventCurrencyBoardItem)
            return GetEventCurrencyItemName(item, name);
        int? number = item switch
        {
            CollectableBoardItem collectable => collectable.GetRewardAmount(),
            MachineChargeBoardItem charge => charge.Config.ChargedCapacity,
            _ => null,
        };
        // Other items keep their name unchanged, even if it contains "[0]".
        return number == null ? name : name.Replace("[0]", NumberFormatter.Format(number.Value));
    }

    // While the event isn't running, it is unknown how many points the item is worth, so the name of its set is returned.
    private string GetEventCurrencyItemName(BoardItemData item, string nameWithPlaceholder)
    {
        var eventHandler = CurrentGame.RunningFeatures?.GetHandler<IEventWithCurrencyItems>(item.FeatureID);
        return eventHandler == null
            ? GetItemSetName(item)
            : nameWithPlaceholder.Replace("[0]", NumberFormatter.Format(eventHandler.GetPointValueOfCurrencyItem(item.Level)));
    }

    public string GetItemSetName(BoardItemData item) => GetTextFromFeatureTable(item.FeatureID, ItemSetNameTextKeyPrefix + item.SetID);

    public string GetItemSetName(BoardItemSetData set) => GetTextFromFeatureTable(set.FeatureID, ItemSetNameTextKeyPrefix + set.SetID);

    public string GetItemSetDescription(BoardItemSetData set) => GetTextFromFeatureTable(set.FeatureID, "key_info_popup_desc_" + set.SetID);

    /// <summary>
    /// An unknown set counts as feature 0, which leads to the default table.
    /// </summary>
    public string GetDragWarningText(int itemSetId) =>
        GetTextFromFeatureTable(FindItemSet(itemSetId)?.FeatureID ?? 0, "key_warning_drag_" + itemSetId);

    /// <summary>
    /// Feature 150 uses a daily challenge table and 10000 uses "Feature_10000", while 0, negative
    /// IDs and 200 to 9999 use the default table.
    /// </summary>
    private string GetTextFromFeatureTable(int featureID, string key) =>
        GetLocalizedStringFromTable(
            featureID switch
            {
                >= 10_000 => GetBoardWeekTextTableName(featureID),
                >= 100 and < 200 => GetDailyChallengeTextTableName(featureID),
                >= 1 and < 100 => GetRecurringEventTextTableName(featureID),
                _ => DefaultTextTableName,
            },
            key
        );

    private static BoardItemSetData? FindItemSet(int itemSetId) => CurrentGame.MainBoardData.GetItemSet(itemSetId);

    // Returns the key of the text variant if the config selects it and it exists, otherwise the key itself.
    private static string GetKeyOfTextToShow(string key) =>
        CurrentGame.IsRemoteConfigActivated && UsesTextVariant(key) && LocalizedTexts.Find(key + TextVariantKeySuffix) != null
            ? key + TextVariantKeySuffix
            : key;

    private static bool UsesTextVariant(string key)
    {
        // These keys contain no set ID, so the axe's split count decides instead of the item set.
        if (key is "key_booster_description1" or "TutorialStep47" or "TutorialStep48")
            return CurrentGame.Balance.BoostersConfig?.AxeSplitCount == 2;

        // Keys that don't belong to an item or set give null here, which fails to parse, so they
        // keep their normal text.
        if (!int.TryParse(FindItemSetIdInTextKey(key), out var setID))
            return false;
        // Both the global switch and the set's own flag must be on.
        return CurrentGame.MainBoardData.ItemSetsConfig is { UseVariantItemDictionary: true }
            && FindItemSet(setID) is { UseVariantLocalization: true };
    }

    private static string? FindItemSetIdInTextKey(string textKey)
    {
        if (textKey.StartsWith(ItemSetNameTextKeyPrefix, StringComparison.Ordinal))
            return textKey[ItemSetNameTextKeyPrefix.Length..];
        // "key_item_12_3" gives "12", as the level after the underscore is cut off.
        if (textKey.StartsWith(ItemNameTextKeyPrefix, StringComparison.Ordinal))
            return textKey[ItemNameTextKeyPrefix.Length..].Split('_')[0];
        return null;
    }
}
