using static Tests.ItemCodes;

namespace Tests.RewardsTests;

public class CardPackPlaceholderTests
{
    [Fact]
    public void WithoutTheCardAlbumAPackOfCardsIsReplacedByAChest()
    {
        using var game = new HeadlessGame().Start();
        ItemInfo blueCardPack = ItemKeyParser.ParseItemInfo(BluePack),
            blueCoffer = ItemKeyParser.ParseItemInfo(BlueCoffer);
        Assert.True(FeatureItemReplacer.TryGetFeatureItemOrPlaceholder(blueCardPack, out var replacement));
        Assert.Equal(blueCoffer, replacement);
        // All placeholders are items that exist.
        Assert.All(FeatureItemReplacer.FindPlaceholderPairs(FeatureType.CardCollection)!, pair =>
            Assert.NotNull(game.Master.MainBoardData.GetItemInCurrentGeneration(ItemKeyParser.ParseItemInfo(pair.GameItemSetIDLevel)))
        );
    }
}
