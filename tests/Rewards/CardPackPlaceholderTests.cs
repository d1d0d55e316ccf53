namespace Tests.RewardsTests;

public class CardPackPlaceholderTests
{
    [Fact]
    public void WithoutTheCardAlbumAPackOfCardsIsReplacedByAChest()
    {
        using var game = new HeadlessGame().Start();
        ItemInfo blueCardPack = new(1, 2),
            blueCoffer = new(602, 1);
        Assert.True(FeatureItemReplacer.TryGetItemOrPlaceholder(blueCardPack, out var replacement));
        Assert.Equal(blueCoffer, replacement);
        Assert.All(FeatureItemReplacer.FindPlaceholdersOfFeature(FeatureType.CardCollection)!, pair =>
            Assert.NotNull(game.Master.MainBoardData.GetBoardItemData(ItemKeyParser.ParseItemInfo(pair.GameItemSetIDLevel)))
        );
    }
}
