/*
 * Holds the shop's part of the player's save, with one record for each kind of offer and the
 * player level at which the shop was created. The records have no value until
 * CreateMissingSaveParts fills them, so it has to run after an older save is loaded and before the
 * other methods read them. Methods that change a record end by requesting a save, so a change and
 * its save request stay together.
 */
namespace RibbonRoom;

public partial class ShopEntity
{
    public int CreatedAtLevel;
    public StarterPackEntity StarterPackEntity = null!;
    public DailyBundlesEntity DailyBundlesEntity = null!;
    public OldDailySuppliesEntity DayDetailsEntity = null!;
    public OutOfEnergyPackEntity OutOfEnergyPackEntity = null!;
    public DailySuppliesEntity DailySuppliesEntity = null!;

    public ShopEntity() { }

    public ShopEntity(int level)
    {
        CreatedAtLevel = level;
        CreateMissingSaveParts();
    }

    /// <summary>Creates the parts that are missing in the save of an older version.</summary>
    public void CreateMissingSaveParts()
    {
        // Level 0 means that none was recorded. It is replaced before the starter pack is created,
        // because that level decides whether the pack starts disabled. Without a player, level 1
        // is used.
        if (CreatedAtLevel == 0)
            CreatedAtLevel = CurrentGame.Player?.User.Level ?? 1;
        StarterPackEntity ??= new(CreatedAtLevel);
        DailyBundlesEntity ??= new([]);
        DayDetailsEntity ??= new();
        OutOfEnergyPackEntity ??= new();
        DailySuppliesEntity ??= new();
    }

    /// <summary>Updates the daily bundles and counts a session of play for the current day.</summary>
    public void UpdateDailyBundlesAndCountSession(PlayerSave playerSave, bool isSessionFromEarlierDay)
    {
        var days = DailyBundlesEntity.Days ??= [];
        var today = DailyBundlesEntity.FindBundlesOfToday();
        bool isFirstSessionOfDay = today is null;
        // Runs before today's entry is added below, so the bundles still see the list as the last
        // day left it.
        DailyBundlesEntity.UpdatePriceTierAndBundleVersion(playerSave, isNewDay: isFirstSessionOfDay);
        if (today != null)
            today.SessionCount++;
        else
        {
            string dayToken = DateUtils.GetUtcDateText(DateUtils.GetCurrentUnixMilliseconds());
            // A session that began on an earlier day isn't counted for the new one: its entry
            // starts at 0, and the next session raises it to 1.
            days.Add(new() { Day = dayToken, SessionCount = isSessionFromEarlierDay ? 0 : 1 });
            EventBus<ShopEvents.DailyBundlesChanged>.Raise(new());
        }

        EventBusRaiser.SavePlayerData();
    }

    /// <summary>Starts the starter pack's countdown, unless it has already started.</summary>
    public void StartStarterPackCountdown(int playerLevel)
    {
        // The recorded level doubles as the mark that the countdown has started, so a second call
        // can't extend the finish time.
        if (StarterPackEntity.StarterPackShownAtLevel >= 1)
            return;
        // Without a manager or configuration the duration is 0, and the pack ends at once.
        // Otherwise 3600 seconds, for example, become 3,600,000 ms; the long factor keeps a long
        // duration from overflowing an int.
        int seconds = GameRoot.GetShopOfferManager()?.StarterPackConfig?.StarterPackDurationSecond ?? 0;
        StarterPackEntity.StarterPackFinishTime = DateUtils.GetCurrentUnixMilliseconds() + seconds * 1000L;
        StarterPackEntity.StarterPackShownAtLevel = playerLevel;
        EventBusRaiser.SavePlayerData();
    }

    public long GetStarterPackRemainingMs() => StarterPackEntity.GetRemainingMs();

    public void DisableStarterPack()
    {
        // The starter pack may still be null in an older save, and the next line writes to it.
        CreateMissingSaveParts();
        StarterPackEntity.StarterPackDisabled = true;
        EventBusRaiser.SavePlayerData();
    }
}
