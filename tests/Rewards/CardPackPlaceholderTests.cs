/*
 * Checks which items stand in for card packs while the card album is off. One test follows a
 * single pack to its coffer, and the other makes sure that each listed placeholder can be found on
 * the main board.
 */
using static Tests.ItemCodes;

namespace Tests.RewardsTests;

public class CardPackPlaceholderTests
{
    [Fact]
    public void ACardPackIsReplacedByACofferIfTheCardAlbumIsDisabled()
    {
        // Tests do not enable the card album by default.
        using var game = new HeadlessGame().Start();
        ItemInfo blueCardPack = ItemKeyConverter.ParseItemInfo(BlueCardPack),
            blueCoffer = ItemKeyConverter.ParseItemInfo(BlueCoffer);
        Assert.True(InactiveFeatureItemReplacer.TryGetFeatureItemOrPlaceholder(blueCardPack, out var replacement));
        Assert.Equal(blueCoffer, replacement);
    }

    [Fact]
    public void TheItemsThatReplaceCardPacksExist()
    {
        using var game = new HeadlessGame().Start();
        // The pairs hold item codes as text, so each is parsed before the lookup.
        Assert.All(InactiveFeatureItemReplacer.FindFeatureItemAndPlaceholderPairs(FeatureType.CardCollection)!, pair =>
            Assert.NotNull(CurrentGame.MainBoardData.GetItemInCurrentChainVersion(ItemKeyConverter.ParseItemInfo(pair.GameItemSetIDLevel)))
        );
    }
}
