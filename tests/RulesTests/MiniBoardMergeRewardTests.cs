/*
 * Checks which items a merge on the mini board gives for a configured list of rewards. The board
 * made here knows only a plain item in set 5000 and a present in set 5001, so an item of another
 * set belongs to the main board and has to come inside a present.
 */
namespace RulesTests;

public sealed class MiniBoardMergeRewardTests : RulesTestBase
{
    private const string Furniture = "5000_1",
        Present = "5001_1",
        MakeUpBag = "10_4";

    private static List<string> CreateRewards(params (string Item, int Quantity)[] configured)
    {
        MiniBoardData miniBoard = new(
            new()
            {
                [5000] = new() { SetID = 5000, Items = [new PlainBoardItem { SetID = 5000, Level = 1 }] },
                [5001] = new() { SetID = 5001, Items = [new RewardDisplayBoardItem { SetID = 5001, Level = 1 }] },
            }
        );
        var rewards = new MiniBoardMergeRewards(miniBoard).CreateRewards([
            .. configured.Select(reward => new MiniBoardItemReward { SetIDLevel = reward.Item, Quantity = reward.Quantity }),
        ]);
        // Each reward becomes its code and that of its contents, such as "5001_1 10_4". Trim
        // removes the space that is left when there are no contents.
        return [.. rewards.Select(reward => $"{reward.ToItemInfo()} {reward.GameMainReward?.Items?[0].SetIDLevel}".Trim())];
    }

    [Fact]
    public void ItemsOfTheMainBoardComeInPresentsAndAfterTheOtherItems() =>
        Assert.Equal([Furniture, Furniture, $"{Present} {MakeUpBag}"], CreateRewards((MakeUpBag, 1), (Furniture, 2)));

    [Fact]
    public void APresentWithoutContentsIsLeftOut() => Assert.Equal([Furniture], CreateRewards((Present, 1), (Furniture, 1)));
}
