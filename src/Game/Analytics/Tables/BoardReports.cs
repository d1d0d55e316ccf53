using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What the player does with the items of a board.</summary>
internal sealed class BoardReports : ReportTable
{
    private const string Short = "level coin_balance gem_balance energy_balance meta_task_max item_task_max is_tester";

    public BoardReports()
    {
        Row<BoardAction>("board_action")
            .Player(Short)
            .Text("type", e => $"{e.BoardActionType}")
            .Text("item", e => Json(new { Item = DefaultItem(e.Item), Spawner = e.Spawner is null ? "" : DefaultItem(e.Spawner) }))
            .Text("coordinates", e => Json(new { From = e.FromCoordinate, To = e.ToCoordinate }))
            .Text("board_event", _ => EventTag);
        Row<PickBoxItemSelect>("pick_box")
            .Player(Short)
            .Text("item_list", e => Picked([.. e.BoardItemDataList.Select(DefaultItem)], e.SelectedIndex))
            .Text("pick_box_id", e => $"{e.PickBoxData.ToItemInfo()}")
            .Text("board_event", _ => EventTag);

        Row<BoardItemSpawn>("board_item_spawn")
            .Common()
            .Text("item", e => ActiveItem(e.BoardItemData))
            .Text("trigger", e => e.Trigger)
            .Text("is_first_item", e => $"{e.IsFirstItemSeen}")
            .Text("scrollable_feature_param", e => e.ScrollableFeatureParams)
            .Season();
        Row<ItemClaim>("item_claim").Text("item", e => $"{e.ItemInfo}").Common();
        Row<ItemCollectionItemUnlocked>("item_unlocked")
            .Player(PlayerReportValues.Balances)
            .Text("item_id", e => $"{e.ItemCollectionElement.ItemInfo.GetActiveItemInfo()}");

        Bubble(Row<BubbleItemSpawn>("bubble_spawn"), e =>
                new(e.BoardItemData, e.Trigger, SpawnTrigger: null, e.InitialTime, e.RemainingTime, e.SpawnGemCost, e.PopGemCost)
            )
            .Season();
        Bubble(Row<BubbleItemPop>("bubble_pop"), e => e).Text("spawn_trigger", e => e.SpawnTrigger).Season();

        Row<SpawnerOutOfEnergy>("spawner_out_of_energy")
            .Player("level level_balance coin_balance gem_balance energy_balance")
            .Player("meta_level meta_task_max item_task_max total_level_balance is_tester")
            .Text("item", e => ActiveItem(e.Item))
            .Text("trigger", e => e.Item switch
                {
                    BoardItemDefaultSpawner => "spawn",
                    BoardItemAutoSpawner => "auto_spawn",
                    _ => "",
                })
            .Text("board_event", _ => EventTag);
        Row<SpawnerRecharge>("spawner_recharge")
            .Player(PlayerReportValues.Balances)
            .Text("item", e => ActiveItem(e.Item))
            .Text("trigger", e => e.Trigger);
        Row<SpawnerInventoryMove>("spawner_inventory_move")
            .Of(e => e.BoardEntity)
            .Player("level meta_level level_balance coin_balance gem_balance energy_balance")
            .Player("meta_task_max item_task_max is_tester total_level_balance")
            .Text("item", e => $"{e.Item.ToItemInfo()}")
            .Season()
            .Text("type", e => e.RemovedFromInventory ? "inventory_to_board" : "board_to_inventory");

        Row<FeatureCurrencyGet>("feature_currency_get")
            .Text("trigger", e => e.Trigger)
            .Common()
            .Text("scrollable_feature_params", e => FeatureParams(e.ID, e.ProgressPoint))
            .Season();
        Row<ElementShown>("element_shown")
            .Player("meta_level meta_task_max level level_balance coin_balance gem_balance energy_balance")
            .Text("element_type", e => e.Element.Type)
            .Text("element_name", e => e.Element.Name)
            .Player("item_task_max")
            .Season();
    }

    private static Report<T> Bubble<T>(Report<T> row, Func<T, BubbleItemPop> bubble)
        where T : struct, IEvent =>
        row.Common()
            .Text("item", e => ActiveItem(bubble(e).BoardItemData))
            .Text("trigger", e => bubble(e).Trigger)
            .Text("bubble_timer", e => $"{bubble(e).InitialTime}_{bubble(e).RemainingTime}")
            .Text("bubble_gem", e => $"{bubble(e).SpawnGemCost}_{bubble(e).PopGemCost}");

    private static string Picked(string[] options, int picked) =>
        Json(
            new
            {
                A = options.ElementAtOrDefault(0),
                B = options.ElementAtOrDefault(1),
                C = options.ElementAtOrDefault(2),
                Pick = options.ElementAtOrDefault(picked),
            }
        );

    private static string Json(object value) => JsonConvert.SerializeObject(value);
}
