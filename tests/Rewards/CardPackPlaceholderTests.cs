namespace Tests.RewardsTests;

public class StandInTests
{
    [Fact]
    public void ThePlayedGamePaysAPackOfCardsAsItsCasket()
    {
        using var game = new HeadlessGame().Start();
        Assert.True(FeatureItemReplacer.TryGetCurrentItem(new(1, 2), out var paid));
        Assert.Equal(new ItemInfo(602, 1), paid);
        Assert.All(FeatureItemReplacer.FindPlaceholdersOfFeature(FeatureType.CardCollection)!, pair =>
            Assert.NotNull(game.Master.MainBoardData.GetBoardItemData(ItemKeyParser.ParseItemInfo(pair.GameItemSetIDLevel)))
        );
    }
}
