namespace RibbonRoom;

/// <summary>What testers can do to ads.</summary>
internal static class AdCheats
{
    private static LocalAdNetwork LocalAdNetwork =>
        AdController.AdNetwork.CallAndLogErrors(ads => ads as LocalAdNetwork)
        ?? throw new CheatRefusedException("Only the simulated ads can be changed, but a real ad network is active");

    [Cheat("How the game's own ads behave: On, None, Fail (they don't start) or Unpaid; and what each earns in dollars")]
    public static void SetAds(LocalAdNetwork.AdBehavior mood = LocalAdNetwork.AdBehavior.On, double revenue = 0) =>
        (LocalAdNetwork.Behavior, LocalAdNetwork.RevenuePerAd) = (mood, revenue);

    [Cheat("The rules for interstitials until the game is closed; Values: seconds at first, between two, after a clip, then task numbers")]
    public static void SetInterstitialRules(string values = "120,120,120,-1,20", int minEnergy = 0, int sessionCap = int.MaxValue)
    {
        var numbers = values
            .Split(',')
            .Select(value => int.TryParse(value, out int number) ? number : throw new CheatRefusedException(value));
        ConfigClient.AnalyticsEntity!.OverrideInterstitialConfig(
            new()
            {
                ConfigItemList =
                [
                    new()
                    {
                        Values = [.. numbers],
                        MinEnergyInterstitial = minEnergy,
                        InterstitialSessionCap = sessionCap,
                    },
                ],
            }
        );
        AdController.Instance?.DelayFirstInterstitial();
    }
}
