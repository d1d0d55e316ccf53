/*
 * Lets a tester steer the simulated ads and the pacing of interstitials while the game runs. The
 * first cheat needs the simulated network to be active and is refused otherwise; the second
 * replaces the interstitial config for the session and then restarts the first wait.
 */
namespace RibbonRoom;

internal static class AdCheats
{
    private static LocalAdNetwork LocalAdNetwork =>
        AdController.AdNetwork.CallPluginAndLogErrors(ads => ads as LocalAdNetwork)
        ?? throw new CheatRefusedException("Only the simulated ads can be changed, but a real ad network is active");

    [Cheat("Sets how the simulated ads behave: On, None, Fail (they do not start) or Unpaid; and the revenue of each in dollars")]
    public static void SetAds(LocalAdNetwork.AdBehavior mood = LocalAdNetwork.AdBehavior.On, double revenue = 0) =>
        (LocalAdNetwork.Behavior, LocalAdNetwork.RevenuePerAd) = (mood, revenue);

    [Cheat(
        "Sets the rules for interstitial ads until the game is closed; Values: seconds before the first, between two, and after a rewarded ad, then task numbers"
    )]
    public static void SetInterstitialRules(string values = "120,120,120,-1,20", int minEnergy = 0, int sessionCap = int.MaxValue)
    {
        // Nothing is parsed here yet: the query runs when the list below is filled, still before
        // the override is called, so one bad part such as "12x" refuses the whole cheat.
        var numbers = values
            .Split(',')
            .Select(value => int.TryParse(value, out int number) ? number : throw new CheatRefusedException(value));
        Installation.SavedData!.OverrideInterstitialConfigForSession(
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
        // Comes after the override, and counts the first wait anew from this moment.
        AdController.Instance?.InterstitialRules.DelayFirstInterstitial();
    }
}
