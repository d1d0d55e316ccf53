/*
 * Checks the board weeks and other recurring events, in content and in configuration.
 * FindBoardWeekConfigErrors is the shared path for balance: it gets either the configs of a
 * profile or copies made for planned weeks without their own, and runs the same checks on both.
 * Content checks start from the board.json files instead, and a board is read only after
 * HasBoardWeekTheme has found a theme. The remaining checks compare event IDs, currency sets and
 * the calendar. State is not kept between checks, apart from the fixed list of text keys.
 */
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Checks that each board week has a theme, a board and texts, and can be completed.</summary>
internal static class BoardWeekAndEventChecks
{
    /// <summary>
    /// Keys that the text table of each board week must have. FindMissingTexts also uses them to
    /// tell a missing table from single missing texts, so a key belongs here only if every week
    /// needs it.
    /// </summary>
    private static readonly string[] BoardWeekTextKeys =
    [
        "key_event_name",
        "key_grand_prize",
        "popup_start_desc",
        "popup_start_teaser_desc",
        "popup_start_underlevel_desc",
        "popup_finish_title",
        "popup_finish_desc",
        "popup_won_title",
        "popup_won_desc",
        "popup_progress_desc",
        "key_info_popup_0",
        "key_info_popup_1",
        "key_info_popup_2",
        "key_info_popup_3",
        "key_notif_title_0",
        "key_notif_desc_0",
    ];

    /// <summary>
    /// Weeks without a theme are left out before their board is read. The sequence is built anew on
    /// each use, which includes each call of IsBoardWeekItem that gets as far as its last
    /// condition.
    /// </summary>
    public static IEnumerable<BoardItemData> BoardWeekItems =>
        BoardWeekIds.Where(HasBoardWeekTheme).SelectMany(index => GetBoardWeekItems(BoardDataLoader.ReadBoardOfBoardWeek(index)));

    /// <summary>True if the item can only be on the board of a board week.</summary>
    public static bool IsBoardWeekItem(RewardEntry reward) =>
        reward.Kind == RewardKind.Item
        && !reward.IsItemOfBoard(CurrentGame.MainBoardData)
        && BoardWeekItems.Any(item => (item.SetID, item.Level) == (reward.Id, reward.ItemLevel));

    /// <summary>
    /// The ID is the name of the folder: events/12/board.json gives 12. A folder with a board.json
    /// must therefore have a number as its name, or int.Parse throws.
    /// </summary>
    private static IEnumerable<int> BoardWeekIds => Assets.ListFiles("events", "board.json").Select(file => int.Parse(file.Split('/')[1]));

    [ContentCheck]
    internal static IEnumerable<string> FindBoardWeekErrors() =>
        ContentCheckRunner.FindErrorsInEachConfigProfile<BoardWeeksConfig>("fashion_show_config", config =>
            FindBoardWeekConfigErrors(config.Events)
        );

    /// <summary>Finds errors in planned board weeks that use the balance of the first week, because they have none of their own.</summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindErrorsInWeeksWithoutOwnConfig()
    {
        var weeksWithBalance = RemoteFeatures.BoardWeeks.Value.Events;
        // The first week that is not disabled serves as the model. Without one there is no balance
        // to try out, so the check ends with no errors.
        var source = weeksWithBalance.Find(week => !week.Disabled);
        if (source == null)
            return [];
        // The added text names the week that was copied, because the values at fault are in that
        // week's config and not in one of the planned week.
        return FindBoardWeekConfigErrors(CreateConfigsForPlannedWeeks(source, weeksWithBalance))
            .Select(error => $"{error} (it has no balance of its own, so it uses that of board week {source.Index})");
    }

    /// <summary>Finds planned board weeks that this profile's configuration lacks, although the default profile has them.</summary>
    [ContentCheck(RunsForEachConfigProfile = true)]
    private static IEnumerable<string> FindPlannedBoardWeeksWithoutConfig()
    {
        var own = RemoteFeatures.BoardWeeks.Value.Events;
        // Intersect limits the search to weeks that are both planned and in the default profile. A
        // profile with an empty Events list is not reported. A disabled week counts as present,
        // since only its Index is compared.
        return from week in BoardWeekIdsInDefaultConfigProfile.Intersect(PlannedBoardWeekIds)
            where own.Count > 0 && !own.Exists(each => each.Index == week)
            select $"Events lacks board week {week}, which is in the calendar: start with \"$base\": \"{RemoteFeatures.BoardWeeks.Key}\", "
                + "and add your own week as \"Events[+]\"";
    }

    /// <summary>
    /// Looks at the week's own files and not at its balance, so it also covers weeks that no
    /// configuration or calendar mentions.
    /// </summary>
    [ContentCheck(RunsForEachContentPack = true)]
    private static IEnumerable<string> FindBoardWeekContentErrors() =>
        from index in BoardWeekIds
        where HasBoardWeekTheme(index)
        from fault in FindContentErrorsOfWeek(index, BoardDataLoader.ReadBoardOfBoardWeek(index))
        select $"{ContentCheckRunner.GetPathInProject($"events/{index}/board.json")}: {fault}";

    /// <summary>Finds item sets with a wrong FeatureID, which selects the table with the texts of the set.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindItemSetsWithWrongFeatureId() =>
        from index in BoardWeekIds
        let file = $"events/{index}/items.json"
        where Assets.Exists(file)
        from entry in ItemSetReader.ReadItemSetsAndBoardDictionaryNames(Assets.ReadText(file))
        where entry.Set.FeatureID != index
        select $"{ContentCheckRunner.GetPathInProject(file)}: set {entry.Set.SetID} must have the FeatureID {index}, not {entry.Set.FeatureID}";

    /// <summary>Finds configurations that have the ID of another event. The game ignores them.</summary>
    [ContentCheck]
    internal static IEnumerable<string> FindWrongEventIds() =>
        from known in FeatureList.AllFeatures.OfType<RecurringEventFeature>()
        from record in known.RemoteConfigs
        from delivery in BalanceChecks.GetConfigProfileValues(record)
        let config = RemoteValueReader.FillMissingConfigValues(record.Key, delivery.Json)
        let id = (int?)(config["MainConfig"] ?? config)["ID"] ?? 0
        where id != known.EventID
        select $"content/{delivery.ConfigFilePathWithoutExtension}.json: ID must be {known.EventID}, not {id}";

    /// <summary>Finds events whose points are items on the board, but that have no item set for these items.</summary>
    [ContentCheck]
    internal static IEnumerable<string> FindMissingCurrencyItemSets() =>
        from known in FeatureList.AllFeatures.OfType<RecurringEventFeature>()
        let file = $"events/{known.EventID}/event.json"
        let set = (int?)JObject.Parse(Assets.ReadText(file))[nameof(RecurringEventContentBase.CurrencySet)]
        where set != null && !RecurringEventContentReader.ReadItemSetsOfEvent(known.EventID).ContainsKey(set.Value)
        select $"content/{file}: CurrencySet is {set}, but the event has no such item set";

    /// <summary>Finds days of the calendar on which several events start. Only one may start each day.</summary>
    [ContentCheck]
    internal static IEnumerable<string> FindEventsStartingOnSameDay() =>
        from week in RemoteFeatures.FeatureCalendar.ReadBuiltInValue().WeeklyRotation?.Weeks ?? []
        let starts = week.Parts.Select(part => part.StartDay).Concat(week.FullWeekEvents.Select(_ => 0))
        from day in starts.CountBy(day => day)
        where day.Value > 1
        select $"Calendar: in week {week.WeekIndex}, {day.Value} events start on day {day.Key}: only one event may start each day";

    /// <summary>
    /// If the default profile has no override for board weeks, the null skips the whole chain and
    /// the result is an empty list.
    /// </summary>
    private static IEnumerable<int> BoardWeekIdsInDefaultConfigProfile =>
        LocalConfigProfile
            .FindFeatureOverride(RemoteFeatures.BoardWeeks.Key)
            ?.ToObject<BoardWeeksConfig>()!
            .Events.Select(week => week.Index)
        ?? [];

    /// <summary>
    /// Planned weeks come from the calendar of the current profile: one basic list, and the yearly
    /// themes on top of it.
    /// </summary>
    private static IEnumerable<int> PlannedBoardWeekIds
    {
        get
        {
            var calendar = RemoteFeatures.FeatureCalendar.Value;
            var slots = calendar.WeeklyRotation?.Weeks.SelectMany(week => week.FullWeekEvents ?? []).Where(slot => slot.IsBoardEvent) ?? [];
            // A filled DefaultBoardEventIndexes replaces the weekly slots and is not joined with
            // them. With indexes 5 and 6, a slot for 7 and a yearly theme 9, the planned weeks are
            // 5, 6 and 9.
            var defaultWeeks = calendar.DefaultBoardEventIndexes is { Count: > 0 } indexes
                ? indexes
                : slots.Select(slot => slot.BoardEventIndex);
            // Union also removes duplicates, so a week that is in both sources is checked once.
            return defaultWeeks.Union(calendar.BoardEventYearlyThemes.Select(theme => theme.BoardEventIndex));
        }
    }

    /// <summary>Creates a configuration for each planned week that has none, by copying that of another week.</summary>
    private static IEnumerable<BoardWeekConfig> CreateConfigsForPlannedWeeks(
        BoardWeekConfig configToCopy,
        List<BoardWeekConfig> existingConfigs
    )
    {
        // Weeks of the default profile are left out here although this profile may lack them.
        // FindPlannedBoardWeeksWithoutConfig reports those, and a trial with copied balance would
        // say nothing about them.
        var indexesWithBalance = existingConfigs.Select(week => week.Index).Union(BoardWeekIdsInDefaultConfigProfile);
        foreach (var index in PlannedBoardWeekIds.Except(indexesWithBalance))
        {
            // The index and set IDs change below, and configToCopy is an entry of the Events list
            // in use, so the changes must go to a copy.
            var week = InMemorySaveCopier.CreateCopy(configToCopy);
            week.Index = index;
            // The copied config still names the item sets of its own week. They have to be
            // exchanged for those of the new week before the config is compared with that week's
            // board.
            FeatureCalendar.ReplaceItemSetIdsForBoardWeek(week, index);
            yield return week;
        }
    }

    private static bool HasBoardWeekTheme(int boardWeekId) => BoardDataLoader.ReadBoardWeekThemeData(boardWeekId) != null;

    /// <summary>
    /// The dictionary also holds items that do not belong to a board week. The filter by FeatureID
    /// leaves these out, so the week is not asked for their pictures, texts or spawner entries.
    /// </summary>
    private static IEnumerable<BoardItemData> GetBoardWeekItems(BoardData board) =>
        board.BoardItemDictionary.Values.SelectMany(set => set.Items).Where(item => FeatureIDs.IsBoardWeek(item.FeatureID));

    /// <summary>
    /// Leads every board week config, own or copied, through the same checks and puts the week's
    /// number before each message.
    /// </summary>
    private static IEnumerable<string> FindBoardWeekConfigErrors(IEnumerable<BoardWeekConfig> weeks)
    {
        var seenIndexes = new HashSet<int>();
        foreach (var week in weeks)
        {
            // Comes before the test for Disabled, so a disabled entry that repeats an index is
            // reported too. A repeated week is still checked in full.
            if (!seenIndexes.Add(week.Index))
                yield return $"board week {week.Index} is listed twice";
            if (week.Disabled)
                continue;
            // A week without a theme gives only this one error, because the other checks need its
            // board.
            var errors = HasBoardWeekTheme(week.Index)
                ? FindConfigErrorsOfWeek(week, BoardDataLoader.ReadBoardOfBoardWeek(week.Index))
                : [$"there is no content/events/{week.Index}/event.json"];
            foreach (var error in errors)
                yield return $"board week {week.Index}: {error}";
        }
    }

    /// <summary>
    /// The checks do not depend on each other, so one config can give errors of several kinds. The
    /// balance comes from the config, the cells and items from the board.
    /// </summary>
    private static IEnumerable<string> FindConfigErrorsOfWeek(BoardWeekConfig config, BoardData board) =>
        FindInitialBoardErrors(config, board)
            .Concat(FindBoardWeekLevelErrors(config))
            .Concat(FindErrorsInTaskNumbers(config))
            .Concat(FindSpawnersWithoutConfig(config, board))
            .Concat(FindFirstImpossibleTask(config))
            .Concat(FindUndefinedItems(config, board));

    private static IEnumerable<string> FindInitialBoardErrors(BoardWeekConfig config, BoardData board)
    {
        // The first move is judged only if the number of cells is right, so a wrong size does not
        // lead to a second message.
        if (config.InitialPositionData.Count != board.RowCount * board.ColumnCount)
            yield return $"InitialPositionData must have {board.RowCount * board.ColumnCount} entries, one for each cell, not {config.InitialPositionData.Count}";
        else if (!IsFirstMovePossible(config.InitialPositionData, board))
            yield return "players cannot start: the first board needs a free spawner, or two free items that merge";
    }

    private static IEnumerable<string> FindBoardWeekLevelErrors(BoardWeekConfig config)
    {
        if (config is { Disabled: false, Levels.LevelItems.Count: 0 })
            yield return "it has no levels: fill LevelItems";
        // The number of a level is its position in the list, not the value of its Level member.
        foreach (var (index, level) in config.Levels.LevelItems.Index())
        {
            // LevelCondition is compared with the position counted from 1, so the tasks of the
            // first entry have LevelCondition 1.
            var tasksOfLevel = config.Tasks.TaskList.Where(task => task.LevelCondition == index + 1);
            // The sum must match exactly, not just reach the goal: tasks with 10 and 15 XP are
            // reported for a level of 30. A level without tasks has a sum of 0.
            if (tasksOfLevel.Sum(task => task.XP) != level.TotalXP)
                yield return $"the tasks of level {index + 1} must give exactly its {level.TotalXP} XP, not {tasksOfLevel.Sum(task => task.XP)}";
        }
    }

    private static IEnumerable<string> FindErrorsInTaskNumbers(BoardWeekConfig config)
    {
        // CountBy gives each number once. Two tasks with number 0 therefore lead to one message,
        // and it is the one about the number, not the one about the repetition.
        foreach (var (number, count) in config.Tasks.TaskList.CountBy(task => task.TaskNo))
            if (number < 1)
                yield return $"task {number} never appears: it needs a TaskNo of at least 1";
            else if (count > 1)
                yield return $"task {number} is listed {count} times, but appears only once: each task needs its own TaskNo";
    }

    private static IEnumerable<string> FindSpawnersWithoutConfig(BoardWeekConfig config, BoardData board)
    {
        // The text form of an item must equal the SetIDLevel of its spawner entry. A change to how
        // items are written as text would make this comparison fail.
        foreach (var item in GetBoardWeekItems(board))
            if (item.CanSpawnItems() && !config.SpawnerConfig.SpawnerConfigs.Exists(spawner => spawner.SetIDLevel == $"{item}"))
                yield return $"the spawner {item} has no entry in SpawnerConfigs";
    }

    /// <summary>
    /// Reports only the first such task in the list. It compares sets and not levels, so a goal
    /// passes if a spawner gives any item of its set. Tasks without Goals pass.
    /// </summary>
    private static IEnumerable<string> FindFirstImpossibleTask(BoardWeekConfig config)
    {
        var spawnedSets = GetSpawnedItemSetIds(config).ToHashSet();
        var impossibleTask = config.Tasks.TaskList.Find(task => task.Goals?.Exists(goal => !spawnedSets.Contains(goal.ItemSet)) == true);
        if (impossibleTask != null)
            yield return $"task {impossibleTask.TaskNo} asks for an item of a set that no spawner gives";
    }

    /// <summary>
    /// Compares with all items of the board, including those not owned by the week. Except removes
    /// duplicates, so an item that is used in many places is named once in the single message.
    /// </summary>
    private static IEnumerable<string> FindUndefinedItems(BoardWeekConfig config, BoardData board)
    {
        var boardItems = board.BoardItemDictionary.Values.SelectMany(set => set.Items).Select(item => $"{item}");
        var missingItems = GetItemsUsedInWeek(config).Except(boardItems).ToList();
        if (missingItems.Count > 0)
            yield return $"the balance uses {string.Join(", ", missingItems)}, which {ContentCheckRunner.GetPathInProject($"events/{config.Index}/items.json")} does not define";
    }

    /// <summary>True if an item on the board at the start of the week gives other items or can be merged.</summary>
    private static bool IsFirstMovePossible(List<InitialCellData> cells, BoardData board)
    {
        // An item that is itself locked still counts here, as another item can be merged into it.
        // Boxed items and locked cells are out of reach.
        var mergeTargets = cells.FindAll(cell => cell.ContainsItem() && cell is { IsItemBoxed: false, IsCellLocked: false });
        // The player must be able to move at least one of the two items. Two locked items of the
        // same kind therefore offer no move.
        var movableItems = mergeTargets.FindAll(cell => !cell.IsItemLocked);
        return movableItems.Exists(cell => GivesItems(cell) || CanMerge(cell));

        // Every item type other than these two counts as giving items, so a new type that gives
        // nothing must be added here.
        bool GivesItems(InitialCellData cell) =>
            board.GetItemData(cell.SetID, cell.LevelID, skipWarning: true) is not (PlainBoardItem or CollectableBoardItem);

        // The cell is itself among the merge targets, so a partner exists only from a count of 2.
        // An item without a merge result, such as the last of its chain, cannot merge even if
        // there are two.
        bool CanMerge(InitialCellData cell) =>
            board.GetMergeResult(cell.SetID, cell.LevelID) != null
            && mergeTargets.Count(other => other.SetID == cell.SetID && other.LevelID == cell.LevelID) > 1;
    }

    /// <summary>
    /// An item with a Probability of 0 never comes out of a spawner, so it does not make a task
    /// possible. Items of perishables count without this condition.
    /// </summary>
    private static IEnumerable<int> GetSpawnedItemSetIds(BoardWeekConfig config) =>
        config
            .SpawnerConfig.SpawnerConfigs.SelectMany(spawner => spawner.SpawnedItems.Where(item => item.Probability > 0))
            .Concat(config.SpawnerConfig.PerishableConfigs.SelectMany(crate => crate.SpawnedItems))
            .Select(item => ItemKeyConverter.ParseItemInfo(item.SetIDLevel).SetID);

    /// <summary>
    /// Collects the items as keys such as 11_1 from the first board, the spawners and the task
    /// goals. Spawned items with a Probability of 0 are included, because even they must be
    /// defined.
    /// </summary>
    private static IEnumerable<string> GetItemsUsedInWeek(BoardWeekConfig config) =>
        config
            .InitialPositionData.Where(cell => cell.ContainsItem())
            .Select(cell => $"{cell.SetID}_{cell.LevelID}")
            .Concat(config.SpawnerConfig.SpawnerConfigs.SelectMany(spawner => spawner.SpawnedItems ?? []).Select(item => item.SetIDLevel))
            .Concat(config.Tasks.TaskList.SelectMany(task => task.Goals ?? []).Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}"));

    private static IEnumerable<string> FindContentErrorsOfWeek(int boardWeekId, BoardData board)
    {
        // Tested apart from the items below, because a set that is absent has no items whose
        // pictures or texts could be found missing.
        if (!board.BoardItemDictionary.ContainsKey(board.EnergySetID))
            yield return $"EnergySetID is {board.EnergySetID}, but the board has no such item set";
        foreach (var item in GetBoardWeekItems(board).Where(item => !Sprite.Exists(item.Picture)))
            yield return $"there is no picture {item.Picture}";
        foreach (var error in FindMissingTexts(boardWeekId, board))
            yield return error;
    }

    private static IEnumerable<string> FindMissingTexts(int boardWeekId, BoardData board)
    {
        // Each item needs a text for itself and one for its set: item 10_4 leads to key_item_10_4
        // and key_itemsetid10. The key of the set repeats for each of its items, and Union below
        // removes the repetitions.
        var itemKeys = GetBoardWeekItems(board).SelectMany(item => (string[])[$"key_item_{item}", $"key_itemsetid{item.SetID}"]);
        var table = Localizer.GetBoardWeekTextTableName(boardWeekId);
        // Only the English texts are checked, so a text that is missing in another language is not
        // found here.
        var texts = LocalizedTexts.GetAllTexts(LocalizedTexts.EnglishLanguageCode);
        var missingKeys = BoardWeekTextKeys.Union(itemKeys).Where(key => !texts.ContainsKey($"{table}/{key}")).ToList();
        // The table is taken as missing if not one of the fixed keys is found in it. The keys of
        // items do not influence this.
        var isTableMissing = BoardWeekTextKeys.All(missingKeys.Contains);
        if (isTableMissing)
        {
            // One message stands for the whole table. Without the break, a missing table would
            // give a message for every single key.
            yield return $"there is no table of texts {table}";
            yield break;
        }
        foreach (var key in missingKeys)
            yield return $"there is no text {table}/{key}";
    }
}
