/*
 * Checks which outcome MergeRules gives for a dragged item and a target, in this order of
 * arguments. CreateItem pairs an item's config data with a new entity that is not put on the
 * board. The charging test also uses SavedBoardMerger, which carries out on the save what the
 * rules allow.
 */
namespace RulesTests;

public sealed class MergeRulesTests : RulesTestBase
{
    private const string BrokenVendingMachine = "95_1",
        VendingMachine = "95_2",
        Token = "91_1";

    private static MergeRules.MergePartner CreateItem(string code)
    {
        var info = ItemKeyConverter.ParseItemInfo(code);
        return new(Board.GetItemData(info)!, ItemEntityFactory.Create(info, "extra", Coordinate.zero));
    }

    [Theory]
    [InlineData("11_3", "11_3", MergeOutcome.Merge)]
    [InlineData("11_3", "11_4", MergeOutcome.Refused)]
    [InlineData("11_3", "12_3", MergeOutcome.Refused)]
    [InlineData("11_3", BrokenVendingMachine, MergeOutcome.Refused)]
    [InlineData(Token, BrokenVendingMachine, MergeOutcome.Merge)]
    public void OnlyEqualItemsMergeAndOnlyATokenRepairsAVendingMachine(string dragged, string target, MergeOutcome outcome) =>
        Assert.Equal(outcome, MergeRules.GetMergeOutcome(CreateItem(dragged), CreateItem(target)));

    [Fact]
    public void AnItemInJellyMergesAsTargetButCannotBeDragged()
    {
        var free = CreateItem("11_3");
        var inJelly = CreateItem("11_3");
        inJelly.Entity.IsJelly = true;
        Assert.Equal(MergeOutcome.Merge, MergeRules.GetMergeOutcome(free, inJelly));
        // Jelly only matters on the dragged side, so swapping the same two items changes the
        // outcome.
        Assert.Equal(MergeOutcome.Refused, MergeRules.GetMergeOutcome(inJelly, free));
    }

    [Fact]
    public void TokensChargeAVendingMachineUntilItIsFull()
    {
        var machine = CreateItem(VendingMachine);
        // This is the same object that the rules read through the machine, so each charge counts
        // in the next check of the loop.
        var saved = (ItemEntity)machine.Entity;
        saved.CurrentCapacity = 0;
        var token = CreateItem(Token);
        int tokenCount = 0;
        while (MergeRules.GetMergeOutcome(token, machine) == MergeOutcome.Charge)
        {
            // Charging uses up the token on the board, so each round needs a new one. The token
            // created above only serves to ask for the outcome.
            var position = PutItemOnBoard(Token);
            new SavedBoardMerger(Player, Board).ChargeMachine(position, saved);
            Assert.Null(position.Item);
            tokenCount++;
        }
        Assert.Equal(MergeOutcome.AlreadyFull, MergeRules.GetMergeOutcome(token, machine));
        var fullCapacity = ((PerishableSpawnerBoardItem)machine.Data).Config.ChargedCapacity;
        // The last token may fill the machine only partly, so the count is rounded up: a capacity
        // of 10 with 4 per token would take 3 tokens. Without the cast, the integer division would
        // already cut this to 2.
        Assert.Equal(Math.Ceiling(fullCapacity / (double)MergeRules.GetMachineChargeOfItem(token.Data)), tokenCount);
    }
}
