/*
 * Registers the reports on board actions, spawned items, bubbles, spawners and event points, all
 * in the constructor. Each chain of calls names a report and adds its values as lambdas that read
 * the event. Bubble spawns and pops share AddBubbleValues, which reads either event through a
 * BubblePopped, and values with several parts are packed into one JSON text. Item keys come in two
 * forms, for the first or the current version of the item's chain, so keys from different reports
 * cannot be compared directly.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

/// <summary>Reports about what the player does with the items of a board.</summary>
internal sealed class BoardReports : AnalyticsReportGroup
{
    /// <summary>
    /// A list of value names separated by spaces, shared by the board action and pick box reports.
    /// A change here affects both.
    /// </summary>
    private const string PlayerValueNames = "level coin_balance gem_balance energy_balance meta_task_max item_task_max is_tester";

    public BoardReports()
    {
        // Actions without a spawner are normal, so null becomes an empty text here and does not
        // reach the key helper. The item is passed on even if it is null.
        AddReport<BoardActionDone>("board_action")
            .AddPlayerValues(PlayerValueNames)
            .AddText("type", e => $"{e.BoardActionType}")
            .AddText("item", e =>
                ToJson(
                    new
                    {
                        Item = GetItemKeyInFirstChainVersion(e.Item),
                        Spawner = e.Spawner is null ? "" : GetItemKeyInFirstChainVersion(e.Spawner),
                    }
                )
            )
            .AddText("coordinates", e => ToJson(new { From = e.StartCoordinateText, To = e.EndCoordinateText }))
            .AddText("board_event", _ => TimedEventTagOfShownBoard);
        AddReport<PickBoxItemSelected>("pick_box")
            .AddPlayerValues(PlayerValueNames)
            .AddText("item_list", e => GetPickBoxOptionsJson([.. e.OfferedItems.Select(GetItemKeyInFirstChainVersion)], e.SelectedIndex))
            .AddText("pick_box_id", e => $"{e.PickBox.ToItemInfo()}")
            .AddText("board_event", _ => TimedEventTagOfShownBoard);

        // The "is_first_item" value is a formatted bool and arrives as "True" or "False", not as
        // "1" or "0".
        AddReport<BoardItemSpawn>("board_item_spawn")
            .AddPlayerLevelsAndCurrencies()
            .AddText("item", e => GetItemKeyInCurrentChainVersion(e.BoardItemData))
            .AddText("trigger", e => e.Reason)
            .AddText("is_first_item", e => $"{e.IsFirstOfItsKind}")
            .AddText("scrollable_feature_param", e => e.MiniBoardProgressText)
            .AddSeasonPassValues();
        AddReport<CurrencyItemCollected>("item_claim").AddText("item", e => $"{e.ItemInfo}").AddPlayerLevelsAndCurrencies();
        AddReport<ItemCollectionItemUnlocked>("item_unlocked")
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddText("item_id", e => $"{e.DiscoveredItem.ItemInfo.GetItemInCurrentChainVersion()}");

        // A spawned bubble is converted to a BubblePopped so that both reports get the same values
        // in the same format. The spawn reason is null because this event has none, and the shared
        // values do not read it.
        AddBubbleValues(AddReport<BubbleSpawned>("bubble_spawn"), e =>
                new(
                    e.BoardItemData,
                    e.Reason,
                    BubbleSpawnReason: null,
                    e.InitialLifetimeSeconds,
                    e.RemainingLifetimeSeconds,
                    e.InitialGemPrice,
                    e.CurrentGemPrice
                )
            )
            .AddSeasonPassValues();
        // The event already has the shape that AddBubbleValues needs, so it is passed through
        // unchanged. Only this report adds "spawn_trigger", the reason why the bubble had
        // appeared.
        AddBubbleValues(AddReport<BubblePopped>("bubble_pop"), e => e)
            .AddText("spawn_trigger", e => e.BubbleSpawnReason)
            .AddSeasonPassValues();

        // The event has no reason of its own, so the trigger is derived from the item's class:
        // "spawn" for a tapped spawner, "auto_spawn" for an automatic one and an empty text for
        // other items, including null.
        AddReport<SpawnerBecameEmpty>("spawner_out_of_energy")
            .AddPlayerValues("level level_balance coin_balance gem_balance energy_balance")
            .AddPlayerValues("meta_level meta_task_max item_task_max total_level_balance is_tester")
            .AddText("item", e => GetItemKeyInCurrentChainVersion(e.Item))
            .AddText("trigger", e => e.Item switch
                {
                    TapSpawnerBoardItem => "spawn",
                    AutoSpawnerBoardItem => "auto_spawn",
                    _ => "",
                })
            .AddText("board_event", _ => TimedEventTagOfShownBoard);
        AddReport<SpawnerRecharged>("spawner_recharge")
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddText("item", e => GetItemKeyInCurrentChainVersion(e.Item))
            .AddText("trigger", e => e.Reason);
        // The type gives the direction of the move. The item's key is taken as it is, without
        // conversion to another chain version.
        AddReport<SpawnerMovedToOrFromInventory>("spawner_inventory_move")
            .AddPlayerValues("level meta_level level_balance coin_balance gem_balance energy_balance")
            .AddPlayerValues("meta_task_max item_task_max is_tester total_level_balance")
            .AddText("item", e => $"{e.Item.ToItemInfo()}")
            .AddSeasonPassValues()
            .AddText("type", e => e.WasRemovedFromInventory ? "inventory_to_board" : "board_to_inventory");

        // The event's points are not a value of their own; they go with the event's ID into
        // GetFeatureProgressText, whose result is reported.
        AddReport<RecurringEventPointsReceived>("feature_currency_get")
            .AddText("trigger", e => e.Reason)
            .AddPlayerLevelsAndCurrencies()
            .AddText("scrollable_feature_params", e => GetFeatureProgressText(e.EventId, e.Points))
            .AddSeasonPassValues();
    }

    /// <summary>
    /// Adds the values that both bubble reports have in common, and returns the report so that the
    /// caller can add more. Timer and price each join the initial and the current number: 60
    /// seconds with 15 left gives "60_15". getBubble runs again for each number or text it
    /// supplies, so it should stay cheap and free of side effects.
    /// </summary>
    private static AnalyticsReport<T> AddBubbleValues<T>(AnalyticsReport<T> report, Func<T, BubblePopped> getBubble)
        where T : struct, IBusEvent =>
        report
            .AddPlayerLevelsAndCurrencies()
            .AddText("item", e => GetItemKeyInCurrentChainVersion(getBubble(e).BoardItemData))
            .AddText("trigger", e => getBubble(e).Reason)
            .AddText("bubble_timer", e => $"{getBubble(e).InitialLifetimeSeconds}_{getBubble(e).RemainingLifetimeSeconds}")
            .AddText("bubble_gem", e => $"{getBubble(e).InitialGemPrice}_{getBubble(e).CurrentGemPrice}");

    /// <summary>
    /// The first three options have fixed names, and missing ones become null instead of throwing.
    /// For "10_1" and "11_2" with index 1, A is "10_1", B is "11_2", C is null and Pick is "11_2".
    /// An index outside the options, such as -1, makes Pick null, while a fourth option can appear
    /// only as Pick.
    /// </summary>
    private static string GetPickBoxOptionsJson(string[] options, int pickedIndex) =>
        ToJson(
            new
            {
                A = options.ElementAtOrDefault(0),
                B = options.ElementAtOrDefault(1),
                C = options.ElementAtOrDefault(2),
                Pick = options.ElementAtOrDefault(pickedIndex),
            }
        );

    /// <summary>
    /// The property names of the anonymous objects passed in become the JSON keys, so renaming such
    /// a property changes the report.
    /// </summary>
    private static string ToJson(object value) => JsonConvert.SerializeObject(value);
}
