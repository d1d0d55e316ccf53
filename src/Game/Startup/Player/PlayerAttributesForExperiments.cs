/*
 * Collects values from the player's save, the installation's data and the device, and hands them
 * over as one set of attributes. Update also writes: it stores the device score, the energy for
 * the next comparison and, once, the level at which the player entered version 4. It works without
 * a save too, with defaults in place of the player's values. UpdateFromEventSchedule is separate
 * and takes its attributes from the active calendar value.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// Sends the remote configuration what it needs to know about the player. Its rules and experiments select the values of features by these
/// attributes.
/// </summary>
public sealed class PlayerAttributesForExperiments(SaveStore saveStore)
{
    /// <summary>
    /// Also the key under which the entry level is stored in the save. With another value, entries
    /// already saved would no longer be found.
    /// </summary>
    private const int GameVersion4AsInteger = 400;

    /// <summary>The money that the player has spent so far plus the revenue from the ads that the player has watched, in cents.</summary>
    private int PlayerLifetimeValueCents =>
        (saveStore.PlayerSave?.Meta.GetTotalSpentCents() ?? 0) + (Installation.SavedData?.GetTotalAdRevenueCents() ?? 0);

    public void Update(PlayerSave? playerSave, InstallationSave analytics)
    {
        var user = playerSave?.User;
        var deviceScore = user == null ? DeviceTierDetector.GetDeviceScore() : UpdateDeviceScore(user);
        // Has a side effect: it replaces the stored energy, so a second call to Update compares
        // with the first call's value and not with the previous session's.
        var energyChangePercent = user == null ? 0 : StoreEnergyAndGetPercentChangeSinceLastSession(user, analytics);
        var levelAtVersion4Start = GetOrSavePlayerLevelAtFirstStartOfVersion4(playerSave);
        // Without a save, the installation's history is held back as well, so that ad revenue and
        // play times are sent as 0.
        var history = playerSave == null ? null : analytics;
        UserAttributes.Current.SetAttributes(
            CreatePlayerAttributes(playerSave, history, deviceScore, energyChangePercent, levelAtVersion4Start)
        );
    }

    // Logs errors instead of throwing, because item chains and tasks must still be set up after this call.
    public static void UpdateFromEventSchedule()
    {
        try
        {
            FeatureManager.SetUserAttributesFromEventSchedule(
                RemoteFeatures.FeatureCalendar.FindActiveValue(evaluateAgain: true),
                DateUtils.GetCurrentUnixMilliseconds()
            );
        }
        catch (Exception e)
        {
            LogManager.LogFailedAction("Calendar Vesk attribute pre-set failed", e);
        }
    }

    private Dictionary<string, JToken?> CreatePlayerAttributes(
        PlayerSave? playerSave,
        InstallationSave? history,
        int deviceScore,
        float energyChangePercent,
        int levelAtVersion4Start
    )
    {
        var user = playerSave?.User;
        var meta = playerSave?.Meta;
        // Boosters are stored by type value minus one, so type 1 is the first entry. A list that
        // is too short gives 0.
        int GetBoosterCount(BoosterType type) => user?.Boosters.ElementAtOrDefault((int)type - 1)?.BoosterCount ?? 0;

        return new()
        {
            [UserAttributes.LEVEL] = user?.Level ?? 1,
            [CustomUserAttributeNames.CurrentCharacterLevel] = meta?.MetaLevel ?? 1,
            [CustomUserAttributeNames.HighestCompletedTaskNumber] = playerSave?.BoardTask?.GetHighestCompletedTaskNumber() ?? 0,
            [CustomUserAttributeNames.GemCount] = user?.Gem ?? 0,
            [CustomUserAttributeNames.CoinCount] = user?.Coin ?? 0,
            [CustomUserAttributeNames.EnergyCount] = user?.Energy ?? 0,
            [CustomUserAttributeNames.EnergyChangePercentSinceLastSession] = energyChangePercent,
            [CustomUserAttributeNames.AxeBoosterCount] = GetBoosterCount(BoosterType.Axe),
            [CustomUserAttributeNames.WandBoosterCount] = GetBoosterCount(BoosterType.Wand),
            [CustomUserAttributeNames.ChargerBoosterCount] = GetBoosterCount(BoosterType.Charger),
            [CustomUserAttributeNames.DartBoosterCount] = GetBoosterCount(BoosterType.Dart),
            [CustomUserAttributeNames.TotalBoosterCount] = user?.GetTotalBoosterCount() ?? 0,
            [CustomUserAttributeNames.IsPayer] = meta?.HasAnyPurchase() ?? false,
            [CustomUserAttributeNames.LargestPayment] = meta?.FindLargestPurchase()?.PriceCent ?? 0,
            [CustomUserAttributeNames.LatestPayment] = meta?.FindLatestPurchase()?.GetProductId() ?? "",
            [CustomUserAttributeNames.LifetimeValue] = playerSave == null ? 0 : PlayerLifetimeValueCents,
            [CustomUserAttributeNames.AdRevenue] = history?.GetTotalAdRevenueCents() ?? 0,
            [CustomUserAttributeNames.IAPRevenue] = meta?.GetTotalSpentCents() ?? 0,
            [CustomUserAttributeNames.AvgSessionLength] = history?.AvgSessionLength ?? 0,
            [CustomUserAttributeNames.AvgDailyPlaytime] = history?.AvgDailyPlaytime ?? 0,
            [CustomUserAttributeNames.CompletedMakeoverTaskCount] = meta?.GetCompletedMakeoverTaskCount() ?? 0,
            [CustomUserAttributeNames.LocalAbTestGroup] = RandomValueForExperiments.SavedValue,
            [CustomUserAttributeNames.PlayerLevelAtVersion400] = levelAtVersion4Start,
            [CustomUserAttributeNames.DeviceScore] = deviceScore,
            [CustomUserAttributeNames.DeviceTier] = DeviceTierDetector.GetDeviceTier(deviceScore),
        };
    }

    private static float StoreEnergyAndGetPercentChangeSinceLastSession(UserEntity user, InstallationSave analytics)
    {
        var previous = analytics.PreviousSessionEnergy;
        analytics.PreviousSessionEnergy = user.Energy;
        // A change from 80 to 100 gives 20 / 80 * 100 = 25, and a fall to 60 gives -25. A previous
        // value of 0 can't be divided by and counts as no change.
        return previous == 0 ? 0 : (float)(user.Energy - previous) / previous * 100;
    }

    private static int UpdateDeviceScore(UserEntity user)
    {
        // A score overridden for a tester stays as it is. Otherwise the saved score is replaced by
        // the measured one on each call.
        var isSetByTester = Installation.IsTester() && user.DeviceScoreOverridden;
        if (!isSetByTester)
            user.DeviceScore = DeviceTierDetector.GetDeviceScore();
        return user.DeviceScore;
    }

    /// <summary>Returns the player's level at the first start of version 4 or newer, or -1 if the game's version is older.</summary>
    private int GetOrSavePlayerLevelAtFirstStartOfVersion4(PlayerSave? playerSave)
    {
        // A stored entry wins over the current level: a player who entered at level 12 is still
        // reported with 12 at level 30.
        var entry = playerSave?.User.VersionEntryLevelList?.Find(known => known.VersionNumber == GameVersion4AsInteger);
        if (entry != null)
            return entry.Level;
        if (UserAttributes.ConvertVersionToInt(App.Version) < GameVersion4AsInteger)
            return -1;
        // Returns the starting level without storing it, so the real level can still be recorded
        // once a save exists.
        if (playerSave == null)
            return 1;

        (playerSave.User.VersionEntryLevelList ??= []).Add(new() { VersionNumber = GameVersion4AsInteger, Level = playerSave.User.Level });
        // The new entry must reach the disk. If it were lost, a later start would record a higher
        // level as the entry level.
        saveStore.QueueSaveToDisk(playerSave);
        return playerSave.User.Level;
    }
}
