/*
 * Checks which package, if any, FindOfferForPlayer picks for a given purchase history. Each theory
 * describes an offer by bare ids and hands it with the purchased ids to FindOfferId, which builds
 * a MetaEntity from just those purchases and returns the id found. Null means that nothing is left
 * to offer.
 */
namespace Tests.ShopTests;

public sealed class OfferVariantTests : IDisposable
{
    private const int OriginalId = 1,
        LargerId = 2,
        FirstTierId = 3,
        SecondTierId = 4,
        OtherPackageId = 99;

    /// <summary>
    /// xUnit constructs the class anew for each data row, so every row has a game of its own.
    /// </summary>
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(OriginalId)]
    [InlineData(OriginalId, OtherPackageId)]
    public void AnOfferWithoutVariantsIsTheSameForAllPlayers(int expectedId, params int[] purchasedIds) =>
        Assert.Equal(expectedId, FindOfferId(new() { ID = OriginalId }, purchasedIds));

    [Theory]
    [InlineData(OriginalId)]
    [InlineData(LargerId, OtherPackageId)]
    public void PlayersWhoHavePaidBeforeGetTheLargerVariant(int expectedId, params int[] purchasedIds) =>
        Assert.Equal(
            expectedId,
            FindOfferId(
                new()
                {
                    ID = OriginalId,
                    PurchaserPackage = new ShopGemPackage { ID = LargerId },
                },
                purchasedIds
            )
        );

    /// <summary>
    /// An unrelated purchase (99) leads to the first tier, 3. Having bought the base offer 1 counts
    /// like having bought tier 3, so both lead to 4; with 3 and 4 bought, null is expected.
    /// </summary>
    [Theory]
    [InlineData(OriginalId)]
    [InlineData(FirstTierId, OtherPackageId)]
    [InlineData(SecondTierId, FirstTierId)]
    [InlineData(SecondTierId, OriginalId)]
    [InlineData(null, FirstTierId, SecondTierId)]
    public void PlayersWhoHavePaidBeforeGetTheNextPriceTier(int? expectedId, params int[] purchasedIds)
    {
        ShopGemPackage offer = new()
        {
            ID = OriginalId,
            PurchaserTierPackages = [new ShopGemPackage { ID = FirstTierId }, new ShopGemPackage { ID = SecondTierId }],
        };
        Assert.Equal(expectedId, FindOfferId(offer, purchasedIds));
    }

    private static int? FindOfferId(ShopGemPackage offer, int[] purchasedIds)
    {
        var meta = new MetaEntity { PurchasedItemEntities = [.. purchasedIds.Select(id => new CompletedPurchaseEntity { ID = id })] };
        return meta.FindOfferForPlayer(offer)?.ID;
    }
}
