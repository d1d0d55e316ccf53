/*
 * Checks the rules that decide what may appear, merge or stay on the board. The tests set up the
 * player's positions, inventory or rewards, run one rule object on them and look at its result or
 * at the changed save. The repair and restore tests share one idea: whatever cannot stay where it
 * is, or is missing, ends up in `ActiveRewards` or is replaced in place.
 */
namespace RulesTests;

public sealed class BoardRulesTests : RulesTestBase
{
    private const int MakeUpBag = ItemSetIDs.MakeUpBag,
        MakeUp = ItemSetIDs.MakeUp,
        UnknownSet = 99999;

    /// <summary>
    /// A bubble offers a copy of the merged item, here of a make-up item. It appears if this copy is all that a task still lacks.
    /// </summary>
    [Theory]
    [InlineData(5, 6, "", true)]
    [InlineData(5, 8, "", false)]
    [InlineData(5, 7, "11_6", true)]
    [InlineData(4, 5, "", false)]
    public void ABubbleAppearsIfItsItemCompletesATask(int mergedLevel, int wantedLevel, string otherItem, bool isExpected)
    {
        // Two equal items merge into the next level. With a level 5 item, one copy makes level 6,
        // and together with a level 6 item on the board it makes level 7. Level 8 would need more
        // than one copy. The level 4 row gets no bubble although a copy would make the wanted
        // level 5.
        Player.User.Level = 9;
        if (otherItem != "")
            PutItemsOnBoard(otherItem);
        var mergedItem = ItemEntityFactory.Create(new ItemInfo(MakeUp, mergedLevel).ToSavedItem(), "");
        var chanceOfRandomBubble = Board.GetBubbleConfig(mergedItem.ToItemInfo());
        // With no chance of a random bubble, only the task can cause one.
        chanceOfRandomBubble.BubbleChance = 0;
        CustomerTask task = new();
        task.SetGoals([new(MakeUp, wantedLevel, 1)]);

        BubbleRules rules = new(Board, CurrentGame.Balance.BubblesConfigOfShownBoard, [task], Player.Positions);
        Assert.Equal(isExpected, rules.CreateBubbleAfterMerge(mergedItem, Player.User.Level) != null);
    }

    [Theory]
    [InlineData("11_1", "11_1", MergeOutcome.Merge)]
    [InlineData("11_1", "11_2", MergeOutcome.Refused)]
    [InlineData("11_1", "12_1", MergeOutcome.Refused)]
    public void OnlyEqualItemsMerge(string dragged, string target, MergeOutcome expected)
    {
        PutItemsOnBoard(dragged, target);
        // Empty cells have a null item, which `OfType` drops, so the two placed items are at
        // indexes 0 and 1.
        var partners = Player
            .Positions.Select(position => position.Item)
            .OfType<ItemEntity>()
            .Select(item => new MergeRules.MergePartner(Board.GetItemData(item.ToItemInfo())!, item))
            .ToList();
        Assert.Equal(expected, MergeRules.GetMergeOutcome(partners[0], partners[1]));
    }

    [Theory]
    [InlineData]
    [InlineData(1, 2)]
    [InlineData(3)]
    public void LostPartsOfASpawnerAreAddedToTheRewards(params int[] levelsOnBoard)
    {
        Player.User.Level = 9;
        PutItemsOnBoard(levelsOnBoard.Select(level => $"{MakeUpBag}_{level}"));
        var guaranteedLevel = Features.ItemChainManager.GetGuaranteedSpawnerLevelsBySetId()[MakeUpBag];
        MissingSpawnerRestorer restorer = new(Player, Board, Features.ItemChainManager);

        Assert.True(restorer.RestoreMissingSpawners());
        var newLevels = Player.User.ActiveRewards.Where(item => item.SetID == MakeUpBag).Select(item => item.Level);
        // Levels can't be added up directly, so each item is converted to the number of level 1
        // items it is worth. Parts on the board and parts in the rewards must together reach the
        // worth of the guaranteed spawner.
        Assert.True(newLevels.Concat(levelsOnBoard).Sum(MergeRules.CountLevelOneItems) >= MergeRules.CountLevelOneItems(guaranteedLevel));
        // The parts added by the first call now count as present, so a second call must not add
        // them again.
        Assert.False(restorer.RestoreMissingSpawners());
    }

    [Fact]
    public void ItemsThatNoLongerExistBecomeGems()
    {
        Player.Inventory.InventoryItems.Add(new() { SetID = UnknownSet, Level = 2 });
        Player.User.ActiveRewards.Add(new(UnknownSet, 2));
        SavedBoardRepair repair = new(Player, Player, Board);

        repair.RepairInventory();
        repair.ReplaceUnknownRewardsAreaItems();

        ItemInfo gem = new((int)CollectableType.Gem, 1);
        // `Single` also proves that the unknown item was replaced and not kept beside the gem.
        Assert.Equal(gem, Player.Inventory.InventoryItems.Single().ToItemInfo());
        Assert.Equal(gem, Player.User.ActiveRewards.Last().ToItemInfo());
    }

    [Fact]
    public void ItemsOutsideOfASmallerBoardMoveToTheRewards()
    {
        var cellCount = Player.Positions.Count;
        // This extra position lies outside of the board. The count was taken before, so the last
        // check requires that the position itself is removed, not just emptied.
        Player.Positions.Add(new(new(20, 20), new(new Coordinate(20, 20)), new() { SetID = MakeUp, Level = 3 }));

        new SavedBoardRepair(Player, Player, Board).MoveOutOfBoundsItemsToRewardsArea();

        Assert.Equal(cellCount, Player.Positions.Count);
        Assert.Equal(new(MakeUp, 3), Player.User.ActiveRewards.Last().ToItemInfo());
    }
}
