/*
 * Checks cheats by what they change in the player's data, on the board and in the top bar. Some
 * tests go through Game.CallCheat with a name and "Input=value" texts, which also covers the
 * lookup and parsing, while others call PlayerCheats and BoardCheats directly. Items from cheats
 * arrive in User.ActiveRewards and reach the board only in a further step that needs a free cell.
 * A cheat that cannot act throws CheatRefusedException.
 */
using Tests.ScreensTests;
using static Tests.ItemCodes;

namespace Tests.CheatsTests;

public class CheatTests : ScreenTestBase
{
    [Fact]
    public void CheatsAreCalledByNameWithTheirInputsInAnyOrder()
    {
        // Other tests write these names as SpawnItem and ItemSet and give the set first, so this
        // call works only if neither letter case nor order matters.
        Game.CallCheat("spawnitem", "ItemLevel=3", $"itemset={HairSetId}", "SpawnItemCount=2");
        Assert.Equal([HairLevel3, HairLevel3], User.ActiveRewards.Select(reward => $"{reward.SetID}_{reward.Level}"));
    }

    [Fact]
    public void AnItemFromACheatCanBePutOnTheBoardWhenACellIsFree()
    {
        Game.CallCheat("SpawnItem", $"ItemSet={HairSetId}", "ItemLevel=3", "SpawnItemCount=2");
        // Two items merge into one on cell 2,5, which leaves cell 1,5 free for the won item.
        FreeCellByMergingTwoItems();
        PutFirstWonItemOnBoard();
        // Two items were won and one was put on the board, so exactly one must remain.
        var itemLeft = Assert.Single(User.ActiveRewards);
        Assert.Equal(HairLevel3, $"{itemLeft.SetID}_{itemLeft.Level}");
        Assert.Contains(Game.Board.Items, item => $"{item.Entity}" == HairLevel3 && item.Entity.IsMovable());

        void PutFirstWonItemOnBoard() => Tap("ContentNode/Button");
    }

    private void FreeCellByMergingTwoItems()
    {
        Game.Drag("1,5", "2,5");
        WaitUntilIdle();
    }

    [Fact]
    public void ACheatThatSetsTheGemsUpdatesTheScreenAtOnce()
    {
        Game.CallCheat(nameof(PlayerCheats.SetPlayer), "Field=Gem", "Value=500");
        // There is no wait before these checks, so the cheat itself must refresh the text and not
        // leave it to a later frame.
        Assert.Equal(500, User.Gem);
        Assert.Equal("500", TopBar.GemText.Text);
    }

    [Fact]
    public void CheatsForCurrenciesAndBoostersUpdateTheScreen()
    {
        // The expected text is 100 - 30 = 70, so this constant must match the energy that a new
        // player starts with.
        const int EnergyAtStart = 100,
            SpentEnergy = 30;
        PlayerCheats.CoinChange(500);
        PlayerCheats.GemReset();
        PlayerCheats.EnergyChange(-SpentEnergy);
        PlayerCheats.BoosterChange((int)BoosterType.Wand, 3);
        WaitUntilIdle();
        Assert.Equal("500", TopBar.CoinText.Text);
        Assert.Equal("0", TopBar.GemText.Text);
        Assert.Equal($"{EnergyAtStart - SpentEnergy}", TopBar.EnergyText.Text);
        Assert.Equal(3, User.Boosters.Find(booster => booster.ID == (int)BoosterType.Wand)!.BoosterCount);
    }

    [Fact]
    public void ACheatGivesTheItemsThatTheTasksWant()
    {
        BoardCheats.SpawnActiveTaskItem();
        WaitUntilIdle();
        var goals = Game
            .Board.SavedBoard.Tasks.ActiveTasks.SelectMany(task => task.SplitIntoSingleItemGoals())
            .Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}");
        // Both lists are sorted because only their contents matter. Duplicates still count: two
        // equal goals need two equal items.
        Assert.Equal(goals.Order(), User.ActiveRewards.Select(reward => $"{reward.SetID}_{reward.Level}").Order());
    }

    [Fact]
    public void ACheatRemovesAllWonItems()
    {
        BoardCheats.SpawnActiveTaskItem();
        WaitUntilIdle();
        Assert.NotEmpty(User.ActiveRewards);
        PlayerCheats.ResetRewardsArea();
        Assert.Empty(User.ActiveRewards);
    }

    [Fact]
    public void ACheatGivesAllItemsOfAnItemSet()
    {
        BoardCheats.SpawnSet(MakeupSetId);
        Assert.Equal(Game.Board.BoardData.FindItems(MakeupSetId)!.Count, User.ActiveRewards.Count);
    }

    [Fact]
    public void ACheatPutsABubbleOnTheBoardIfACellIsFree()
    {
        // The same call is refused before the merge and accepted after it, so the free cell alone
        // makes the difference.
        Assert.Throws<CheatRefusedException>(() => BoardCheats.SpawnBubbleItem(MakeupSetId, itemLevel: 2));
        FreeCellByMergingTwoItems();
        BoardCheats.SpawnBubbleItem(MakeupSetId, itemLevel: 2);
        WaitUntilIdle();
        Assert.Single(Game.Board.Items, item => item.Entity is { IsBubbled: true, SetID: MakeupSetId, Level: 2 });
    }

    /// <summary>
    /// Each row holds a part of the refusal message, the name of the cheat and then its inputs. A
    /// row without inputs, such as FreeLunch, passes an empty array.
    /// </summary>
    [Theory]
    [InlineData("There is no cheat or debug option 'FreeLunch'", "FreeLunch")]
    [InlineData("takes no Color", "SpawnItem", "ItemSet=12", "ItemLevel=3", "Color=red")]
    [InlineData("lacks ItemLevel", "SpawnItem", "ItemSet=12")]
    [InlineData("ItemSet of SpawnItem cannot be 'lots'", "SpawnItem", "ItemSet=lots", "ItemLevel=3")]
    [InlineData("Invalid item id or set", "SpawnItem", "ItemSet=12", "ItemLevel=300")]
    [InlineData("There is no ad clip -1", "PlayClip", "Number=-1")]
    [InlineData("The player has no 'Wit'", "SetPlayer", "Field=Wit", "Value=3")]
    [InlineData("Gem cannot be 'many'", "SetPlayer", "Field=Gem", "Value=many")]
    [InlineData("The store is closed", "ShowOffer")]
    [InlineData("The store is closed", "FillSafe")]
    [InlineData("The prize wheel is not open", "ArrangeSpin", "SpinLevel=0", "RewardIndex=0")]
    public void ACheatWithWrongInputIsRefusedAndChangesNothing(string reason, string name, params string[] inputs)
    {
        int gems = User.Gem;
        var refusal = Assert.Throws<CheatRefusedException>(() => Game.CallCheat(name, inputs));
        Assert.Contains(reason, refusal.Message);
        // A cheat must check its inputs before it acts: a refusal after half the work would leave
        // rewards or changed gems behind.
        Assert.Empty(User.ActiveRewards);
        Assert.Equal(gems, User.Gem);
    }

    /// <summary>Tasks of the first levels come from the config, and later ones are generated.</summary>
    [Theory]
    [InlineData(5, true)]
    [InlineData(12, false)]
    public void TheTasksOfTheNewLevelCanBeCompletedAfterACheatSkipsLevels(int level, bool areTasksFromConfig)
    {
        Game.CallCheat(nameof(PlayerCheats.SkipToGameplayLevel), $"Level={level}");
        Assert.Equal(level, User.Level);
        // The XP must stay below the total of the new level. If the row asks for 100, then 99 is
        // the highest valid value, because 100 would already complete the level.
        Assert.InRange(User.LevelXP, 0, XpBars.GetCurrentLevelRow(User)!.TotalXP - 1);
        var player = new SimulatedPlayer(Game);
        // Two completed tasks show that the level is playable, and the tasks active afterwards are
        // then inspected. One task of type Default is enough for level 5, but level 12 may have
        // none.
        player.PlayUntil(() => player.PlayerLevelLog.CompletedTaskCount >= 2);
        Assert.Equal(
            areTasksFromConfig,
            Game.Board.SavedBoard.Tasks.ActiveTasks.Exists(task => task.BoardTaskType == BoardTaskType.Default)
        );
    }

    [Fact]
    public void TheCheatThatSkipsLevelsRefusesTheCurrentLevel()
    {
        const int Level = 5;
        PlayerCheats.SkipToGameplayLevel(Level);
        Assert.Equal(Level, User.Level);
        // The player is already on level 5, so the second call has nothing to skip and must throw.
        Assert.Throws<CheatRefusedException>(() => PlayerCheats.SkipToGameplayLevel(Level));
    }
}
