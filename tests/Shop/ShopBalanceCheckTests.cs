/*
 * Checks that the balance check finds configured package values that change nothing, and accepts
 * those that do. Each test writes a changed file into a copy of the content folder, starts a game
 * on it and reads the list of errors.
 */
namespace Tests.ShopTests;

public sealed class ShopBalanceCheckTests
{
    /// <summary>The catalogue contains a package 1, but no package 7.</summary>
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
    public void CheckReportsShopConfigEntriesWithoutEffect(string configLists, string expectedError)
    {
        // Single also demands that the valid first entry is not reported along with the faulty
        // one.
        Assert.Contains(expectedError, Assert.Single(FindPackageValuesWithoutEffect(configLists)));
    }

    /// <summary>Entries for the same package may set different values of it.</summary>
    [Theory]
    [InlineData(
        "BalanceShopPackageList: [{ ID: 1, PriceCent: 149 }], GemPackageList: [{ ID: 111, GemAmount: 5 }, { ID: 1, GemAmount: 90 }]"
    )]
    [InlineData(
        "GemPackageList: [{ ID: 1, PriceCent: 149 }], TieredPackageList: [{ ID: 10, GemAmount: 160 }, { ID: 121, PriceCent: 199 }]"
    )]
    [InlineData("BalanceShopPackageList: [{ ID: 14, NonConsumableAndroidIDList: ['no_ads_2'] }, { ID: 111, PriceCent: 149 }]")]
    public void CheckAcceptsShopConfigEntriesThatSetDifferentValues(string configLists)
    {
        Assert.Empty(FindPackageValuesWithoutEffect(configLists));
    }

    private static List<string> FindPackageValuesWithoutEffect(string configLists)
    {
        // The files are written before the game is created, so that it can read them. The two are
        // disposed in reverse order, the game first.
        using var content = new ContentFolderCopy();
        // The tested lists stand in the second variation, so the check has to look beyond the
        // first one.
        content.WriteFile(
            "service/group-a/qr_shop_config.json",
            $"{{ Rules: [{{ Variations: [{{ NewShopActive: true }}, {{ {configLists} }}] }}] }}"
        );
        using var game = new HeadlessGame();
        return [.. UnusedShopPackageValueChecks.FindPackageValuesWithoutEffect()];
    }

    [Fact]
    public void CheckReportsPackagesInTheGemPackListThatAreNotGemPacks()
    {
        const int IdOfAnotherPackage = 111;
        using var content = new ContentFolderCopy();
        // Puts 111 at the front of the list by replacing text. If the file spelled the key or its
        // spacing differently, nothing would be replaced and the assertion below would fail.
        content.WriteFile(
            ShopCatalogueReader.FileName,
            Assets
                .ReadText(ShopCatalogueReader.FileName)
                .Replace("\"ShopGemPackageIDs\": [", $"\"ShopGemPackageIDs\": [{IdOfAnotherPackage}, ")
        );
        using var game = new HeadlessGame();

        Assert.Contains($"contains {IdOfAnotherPackage}", Assert.Single(UnusedShopPackageValueChecks.FindPackageValuesWithoutEffect()));
    }
}
