namespace Tests.SpecialOfferTests;

/// <summary>What a purchase says of the offer that it came from.</summary>
public sealed class OfferReportTests
{
    [Theory]
    [InlineData("weekend_energy", "pickonebuyall1", true)]
    [InlineData("double_treat", "1+1", false)]
    [InlineData("gems_1", null, false)]
    public void AProductIsFoundInItsOwnOffer(string product, string? type, bool isChoice)
    {
        using var game = new PlayedGame();
        Bench.SetStore(true);
        game.Start();
        var offer = IAPController.GetIAPConfig().GetPackageByID(product)!.ReportedOffer;
        Assert.Equal((type, isChoice), (offer?.Type, offer?.AllPrices != null));
        if (isChoice)
            Assert.StartsWith("""{"1":""", offer!.AllPrices);
        if (offer != null)
            Assert.Contains("\"Coin\":0,\"Gem\":", offer.Content);
    }
}
