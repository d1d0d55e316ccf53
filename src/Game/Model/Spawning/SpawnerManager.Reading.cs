/*
 * Turns balance records into adaptors and files them in _configAdaptors under set and level. Each
 * Read method names its records and says how to build an adaptor from one, and the private Add
 * does the rest: it parses the name, spreads the record over its chain if asked, and logs records
 * that fail. All readers share the one dictionary and never replace an entry, so where two of them
 * supply the same item, the one called first wins.
 */
namespace RibbonRoom;

public partial class SpawnerManager
{
    public void ReadBalanceChestConfig(BalanceChestConfigModel? model, BoardData boardData)
    {
        if (model == null)
            return;
        Add(model.ChestConfigs, c => c.SetIDLevel, (c, name) => new ChestSpawnerConfigAdaptor(name, c.FromBalance(boardData)));
        // A pick box whose conversion gives null gets no adaptor and no warning.
        Add(
            model.PickBoxConfigs,
            c => c.SetIDLevel,
            (c, name) => c.FromBalance(boardData) is { } config ? new PickBoxSpawnerConfigAdaptor(name, config) : null
        );
        InitRecurringEventPerishableSpawners(model.PerishableConfigs, boardData);
        Add(
            model.LevelBasedChestConfigs,
            c => c.SetIDLevel,
            (c, name) => new LevelBasedChestSpawnerConfigAdaptor(name, c.FromBalance(), c.LevelBasedChestSpawnList.FromBalance(boardData))
        );
        Add(model.TaskSupportChests, c => c.SetIDLevel, (c, name) => new TaskSupportChestAdaptor(name, c.FromBalance()!));
    }

    public void ReadBalanceSpawnerConfig(BalanceSpawnerConfigModel? model, BoardData boardData)
    {
        if (model == null)
        {
            LogManager.LogWarning("BalanceSpawnerConfigModel null");
            return;
        }
        AddSpawners(model.SpawnerConfigs, boardData);
        InitRecurringEventPerishableSpawners(model.PerishableConfigs, boardData);
        Add(model.ChargeConfigs, c => c.SetIDLevel, (c, name) => new ChargeAdaptor(c, name));
    }

    public void InitRecurringEventPerishableSpawners(List<BalancePerishableConfigModelItem>? configs, IBoardData boardData) =>
        Add(configs, c => c.SetIDLevel, (c, name) => new PerishableSpawnerConfigAdaptor(name, c, boardData), spread: true);

    /// <summary>
    /// Level 0 stands for the whole set: "85" and "85_1" both become "85_0", and the suffix is cut
    /// off again before the set number is parsed. A machine that isn't playable throws, which Add
    /// turns into a warning.
    /// </summary>
    public void ReadBalanceProgressiveConfig(List<BalanceProgressiveConfigModel>? configs, IBoardData boardData) =>
        Add(
            configs?.FindAll(c => !string.IsNullOrEmpty(c?.SetIdLevel)),
            // Written "85", or as its items are, "85_1".
            c => c.SetIdLevel.Split('_')[0] + "_0",
            (c, name) =>
                new ProgressiveAdaptor(c, name[..^"_0".Length]) is var machine && machine.IsPlayable(boardData)
                    ? machine
                    : throw new FormatException("a wish is missing or names no item"),
            spread: true
        );

    /// <summary>
    /// A missing config or a chapter without spawners simply adds nothing.
    /// </summary>
    public void ReadSpecialTaskConfig(SpecialTaskConfig? config, BoardData boardData) =>
        AddSpawners(config?.SpecialTaskConfigs?.SelectMany(chapter => chapter.Spawners ?? []).ToList(), boardData);

    /// <summary>The spawners and boxes of one day's party.</summary>
    public void ReadDailyChallengeConfig(DailyChallengeDayConfig day, BoardData boardData)
    {
        // The same box may occur in several rewards; the items of its first occurrence are kept.
        Add(
            [.. day.GetAllRewards().SelectMany(reward => reward.RewardBoxItems)],
            box => $"{box.SetId}_{box.Level}",
            (box, name) => new DailyChallengePickBoxSpawnerAdaptor(name, new() { SpawnedItems = box.SpawnedItemList })
        );
        // Not spread, so a record here serves only the very set it names.
        Add(day.PerishableSpawnerList, c => c.SetIDLevel, (c, name) => new PerishableSpawnerConfigAdaptor(name, c, boardData));
    }

    private void AddSpawners(List<BalanceSpawnerConfigModelItem>? configs, BoardData boardData) =>
        Add(configs, c => c.SetIDLevel, (c, name) => new SpawnerConfigAdaptor(name, c.FromBalance(boardData), boardData), spread: true);

    /// <summary>The first adaptor under a name stays. A record that cannot be read costs only itself.</summary>
    /// <param name="spread">One record serves every link of its chain that has no record of its own.</param>
    private void Add<T>(List<T>? configs, Func<T, string> nameOf, Func<T, string, AdaptorBase?> make, bool spread = false)
    {
        var present = configs?.FindAll(config => config != null) ?? [];
        // Runs outside the try below, so a nameOf that throws would end the whole read. That is
        // why progressive records without a name are filtered out before Split sees them.
        var names = present.Select(nameOf).ToHashSet();
        foreach (var config in present)
        {
            try
            {
                var own = StringUtils.ParseSetIDAndLevelItemInfo(nameOf(config));
                if (own.SetID == 0)
                    throw new FormatException("the name is not a set and a level");
                foreach (int setID in spread ? Live.Chains.GetSetIDsOfAllLinks(own.SetID) : [own.SetID])
                {
                    var kind = new ItemInfo(setID, own.Level);
                    // With 85 and 86 in one chain, a record 85_3 also serves 86_3, unless the list
                    // has a record named 86_3. That holds even if the latter turns out to be
                    // unreadable.
                    if (kind != own && names.Contains(kind.ToString()))
                        continue;
                    // Built anew for each link, since an adaptor maps its outputs by its own set.
                    if (make(config, kind.ToString()) is { } adaptor)
                        _configAdaptors.TryAdd(kind, adaptor);
                }
            }
            catch (Exception failure)
            {
                // A failure also ends the spreading to the remaining links, while adaptors already
                // added for earlier links stay.
                LogManager.LogWarningAll($"{typeof(T).Name} '{nameOf(config)}' is skipped: {failure.Message}");
            }
        }
    }
}
