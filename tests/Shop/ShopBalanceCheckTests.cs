using Tests.EngineTests;

namespace Tests.ShopTests;

public sealed class ShopBalanceCheckTests
{
    /// <summary>The lists of a balance group change packages of the catalogue. If two lists name the same value, the first one wins.</summary>
    [Theory]
    [InlineData("GemPackageList: [{ ID: 7, PriceCent: 149 }]", "there is no such package")]
    [InlineData(
        "GemPackageList: [{ ID: 1, PriceCent: 149 }, { ID: 1, PriceCent: 179, GemAmount: 90 }]",
        "an earlier entry already sets it"
    )]
    [InlineData(
        "GemPackageList: [{ ID: 1, PriceCent: 149 }], BalanceShopPackageList: [{ ID: 1, PriceCent: 179 }]",
        "an earlier entry already sets it"
    )]
    [InlineData(
        "BalanceShopPackageList: [{ ID: 1, PriceCent: 149 }], GemPackageList: [{ ID: 111, GemAmount: 5 }, { ID: 1, GemAmount: 90 }]",
        null
    )]
    [InlineData(
        "GemPackageList: [{ ID: 1, PriceCent: 149 }], TieredPackageList: [{ ID: 10, GemAmount: 160 }, { ID: 121, PriceCent: 199 }]",
        null
    )]
    [InlineData("BalanceShopPackageList: [{ ID: 14, NonConsumableAndroidIDList: ['no_ads_2'] }, { ID: 111, PriceCent: 149 }]", null)]
    public void CheckReportsListEntriesThatHaveNoEffect(string lists, string? expectedError)
    {
        using var content = new ContentCopy();
        content.Write(
            "service/group-a/qr_shop_config.json",
            $"{{ Rules: [{{ Variations: [{{ NewShopActive: true }}, {{ {lists} }}] }}] }}"
        );
        using var bench = new HeadlessEngine();

        var errors = ShopBalanceChecks.FindIneffectiveEntries().ToList();

        if (expectedError is null)
            Assert.Empty(errors);
        else
            Assert.Contains(expectedError, Assert.Single(errors));
    }

    [Fact]
    public void CheckReportsIdsInTheListOfGemPacksThatAreNoGemPacks()
    {
        const int IdOfAnotherPackage = 111;
        using var content = new ContentCopy();
        content.Write(
            CatalogueReader.FileName,
            Assets.ReadText(CatalogueReader.FileName).Replace("\"ShopGemPackageIDs\": [", $"\"ShopGemPackageIDs\": [{IdOfAnotherPackage}, ")
        );
        using var bench = new HeadlessEngine();

        Assert.Contains($"contains {IdOfAnotherPackage}", Assert.Single(ShopBalanceChecks.FindIneffectiveEntries()));
    }
}
