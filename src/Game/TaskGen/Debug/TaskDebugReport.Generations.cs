/*
 * Writes the parts of the debug report that deal with recorded generations: the last one in
 * detail, the duration of its steps, and the open tasks with a short form of their own records.
 * The last generation is written from request to result, and stops early if no task came out. Long
 * lists are cut to keep the text readable. The open tasks come from the saved state, and their
 * records are looked up by task number, so a task may have none.
 */
using System.Text.RegularExpressions;

namespace RibbonRoom;

internal sealed partial class TaskDebugReport
{
    private const string NoDataText = "<i>(No data)</i>";
    private const int MaxListedItems = 20;
    private const int MaxListedCombinations = 10;

    private static string FormatYesOrNo(bool isYes, string yesColor, string yesText) =>
        isYes ? ColorText(yesColor, yesText) : ColorText("green", "NO");

    private static string FormatConflictFlag(bool hasConflict) => ColorText(hasConflict ? "red" : "green", hasConflict);

    /// <summary>
    /// An empty list can mean a bag that was drawn empty or one that was not recorded. The two
    /// cannot be told apart here, so the text names both.
    /// </summary>
    private static string FormatBagContents(List<int> bagContents) =>
        bagContents.Count > 0 ? $"[{string.Join(", ", bagContents)}]" : "<i>empty/not tracked</i>";

    private void WriteLastTaskGeneration()
    {
        // A new record has an empty reason, so this is how a missing generation is recognised.
        if (LastTaskGeneration.GenerationReason == "")
        {
            WriteLine(TextSize, NoDataText);
            return;
        }
        WriteItemSetSelection();
        WriteGemPriceRanges();
        // Item sets and price ranges describe the request and are useful even after a failure.
        // Prices, combinations and the result are written only if there is a task.
        if (LastTaskGeneration.GeneratedTask is not { } task)
            return;
        WriteItemPrices();
        WriteCombinations();
        WriteGeneratedTask(task);
    }

    private void WriteItemSetSelection()
    {
        WriteLine(HeadingSize, $"Trigger: {LastTaskGeneration.GenerationReason} ({LastTaskGeneration.TaskSource})");
        // The count is the number of chosen set ids, repeats included: ids 3, 3 and 5 give "3
        // items from sets [3,3,5]".
        WriteLine(
            HeadingSize,
            $"Selection: {LastTaskGeneration.SelectedItemSetIds.Count} items from sets [{string.Join(",", LastTaskGeneration.SelectedItemSetIds)}]"
        );
        WriteLine(HeadingSize, $"Energy Multiplier: x{LastTaskGeneration.CurrentEnergyMultiplier}");
        WriteLine(HeadingSize, "Bag States (at generation):");
        // The level is added only if the bag has contents, because without them it would describe
        // nothing.
        string bucket = LastTaskGeneration.ItemCountBag.Count > 0 ? $" (L{LastTaskGeneration.ItemCountBagPlayerLevel})" : "";
        WriteLine(TextSize, $"  ItemCountBag{bucket}: {FormatBagContents(LastTaskGeneration.ItemCountBag)}");
        WriteLine(TextSize, $"  ItemSetBag: {FormatBagContents(LastTaskGeneration.ItemSetBag)}");
    }

    private void WriteGemPriceRanges()
    {
        WriteLine(
            HeadingSize,
            $"Target Gem Range: {FormatGems(LastTaskGeneration.MinTargetGemPrice)}-{FormatGems(LastTaskGeneration.MaxTargetGemPrice)}"
        );
        // RangeMiss depends only on whether a reason was recorded, and not on whether a task came
        // out in the end. Applied shows how many widening steps were taken.
        WriteLine(
            HeadingSize,
            $"TCV: {FormatGems(LastTaskGeneration.PriceRangeWideningPerStep)} | Applied: {FormatYesOrNo(LastTaskGeneration.IsPriceOutsideTargetRange, "orange", $"YES (iter {LastTaskGeneration.PriceRangeWideningStepCount})")}"
                + $" | RangeMiss: {FormatYesOrNo(LastTaskGeneration.NoCombinationReason != null, "yellow", $"YES ({LastTaskGeneration.NoCombinationReason})")}"
        );
        // The widened limits are shown only when the price left the target range; otherwise the
        // target range above already says it all.
        if (LastTaskGeneration.IsPriceOutsideTargetRange)
            WriteLine(
                TextSize,
                $"  Final Range: {FormatGems(LastTaskGeneration.MinGemPriceAfterWidening)}-{FormatGems(LastTaskGeneration.MaxGemPriceAfterWidening)}"
            );
        if (LastTaskGeneration.CustomGemPriceTarget > 0)
            WriteLine(TextSize, $"  CustomGemList Target: {LastTaskGeneration.CustomGemPriceTarget}");
    }

    private void WriteItemPrices()
    {
        WritePrices("Nominal Gem Values:", LastTaskGeneration.FullGemPrices);
        WritePrices("Real Gem Values:", LastTaskGeneration.RemainingGemPrices);
        // Stops for a null list as well as for an empty one. The heading shows the full count
        // although the list is cut: 25 items give "(25)" and 20 entries.
        if (LastTaskGeneration.OwnedItemGemPrices is not { Count: > 0 } ownedItems)
            return;
        WriteLine(HeadingSize, $"Actual Items ({ownedItems.Count}):");
        var listedItems = ownedItems.Take(MaxListedItems).Select(item => $"{item.SetId}_{item.Level}({FormatGems(item.GemPrice)})");
        WriteLine(DetailSize, "  " + string.Join(", ", listedItems));
    }

    private void WriteCombinations()
    {
        WriteLine(HeadingSize, $"Candidates ({LastTaskGeneration.CandidateCombinations.Count}):");
        var candidates = LastTaskGeneration.CandidateCombinations.Select(candidate => (candidate, Mark: ColorText("green", "OK")));
        var rejected = LastTaskGeneration.RejectedCombinations.Select(candidate => (candidate, Mark: ColorText("red", "X")));
        // The limit applies to both groups together, with candidates first. 7 candidates and 5
        // rejected combinations show all 7 and 3 of the rejected ones; from 10 candidates on, no
        // rejected one appears. The number in the heading counts candidates only.
        foreach (var (candidate, mark) in candidates.Concat(rejected).Take(MaxListedCombinations))
        {
            var items = candidate.Items.Select(item => $"{item.SetId}_{item.Level}:{FormatGems(item.RemainingGemPrice)}");
            WriteLine(DetailSize, $"  {mark} Total {FormatGems(candidate.RemainingGemPrice)}: {string.Join(", ", items)}");
        }
    }

    private void WriteGeneratedTask(CustomerTask task)
    {
        WriteLine(HeadingSize, "FINAL TASK:");
        WriteLine(TextSize, $"  Task #{task.TaskNo} ({task.Difficulty})");
        WriteLine(TextSize, $"  Content: {FormatGoals(task)}");
        WriteLine(TextSize, $"  Real Gem Index: {FormatGems(task.GemValue)}");
        WriteLine(TextSize, $"  Rewards: XP={task.XP}, Coin={task.CoinReward}, Season={task.GetSeasonPointsWithMultiplier()}");
        WriteLine(HeadingSize, "Conflict Checks:");
        WriteLine(TextSize, $"  Real Gem Index Conflict: {FormatConflictFlag(LastTaskGeneration.IsPriceOutsideWidenedRange)}");
        WriteLine(TextSize, $"  Potential Remained Item Conflict: {FormatConflictFlag(LastTaskGeneration.UsesItemsNeededByOtherTasks)}");
    }

    private void WritePrices(string title, List<ItemGemPrice> prices)
    {
        WriteLine(HeadingSize, title);
        // Grouping keeps the order in which sets first appear, so the prices need not be sorted by
        // set, and each set gets one line.
        foreach (var set in prices.GroupBy(price => price.SetId))
            WriteLine(
                TextSize,
                $"  Set {set.Key}: {string.Join(", ", set.Select(price => $"{price.Level}:{FormatGems(price.GemPrice)}"))}"
            );
    }

    private void WriteGenerationDurations()
    {
        var timings = TaskGenerationRecorder.GetDurationMsByStep();
        foreach (var (step, milliseconds) in timings)
        {
            // The limits are exclusive: 51 ms is red, 50 ms is still orange, and 20 ms is still
            // green.
            string color = milliseconds switch
            {
                > 50 => "red",
                > 20 => "orange",
                _ => "green",
            };
            WriteLine(HeadingSize, $"• {step}: {ColorText(color, $"{milliseconds}ms")}");
        }
        // With no durations the loop above has written nothing, so the placeholder keeps the
        // section from being blank.
        if (timings.Count > 0)
            WriteLine(HeadingSize, $"Total: {timings.Values.Sum()}ms");
        else
            WriteLine(TextSize, NoDataText);
    }

    private void WriteActiveTasks(SavedTasksEntity savedTasks)
    {
        // Only these three types are listed. Others, such as Special and TimeLimited, are left out
        // even if they are open.
        var tasks = savedTasks.ActiveTasks.FindAll(task =>
            task.BoardTaskType is BoardTaskType.Short or BoardTaskType.GemIndex or BoardTaskType.Sweeper
        );
        // Requires a player, so this may only be called when there is a board entity.
        int level = player!.User.Level;
        WriteLine(TextSize, tasks.Count == 0 ? "<i>No active dynamic tasks</i>" : $"<i>Current User Level: {level}</i>");
        foreach (var task in tasks)
        {
            WriteLine(HeadingSize, $"#{task.TaskNo}{FormatPlayerLevelAtCreation(task, level)} ({task.Difficulty}): {FormatGoals(task)}");
            // Takes the quoted value after "real": straight from the text, without parsing it as
            // JSON. The text {"real":"12.5"} adds " / Orig: 12.5". A null text, or one with a
            // space after the colon, does not match and adds nothing.
            var originalPrice = Regex.Match(task.GemIndices ?? "", "\"real\":\"([^\"]*)\"");
            string originalPriceText = originalPrice.Success ? " / Orig: " + originalPrice.Groups[1] : "";
            WriteLine(TextSize, $"  GemVal: {task.GemValue:F2}{originalPriceText}");
            // A task that has no record, for example because recording was off when it was
            // generated, keeps just the two lines above.
            if (TaskGenerationRecorder.RecordsByTaskNo.TryGetValue(task.TaskNo, out var record))
                WriteTaskGeneration(record);
        }
    }

    private static string FormatPlayerLevelAtCreation(CustomerTask task, int currentPlayerLevel)
    {
        // A level below 1 is treated as unknown and shows nothing. Otherwise orange marks tasks
        // from an earlier level: created at 4 with the player at 6 is orange, created at 6 is
        // plain.
        if (task.CreatedAtLevel < 1)
            return "";
        string text = $"[L{task.CreatedAtLevel}]";
        return " " + (task.CreatedAtLevel < currentPlayerLevel ? ColorText("orange", text) : text);
    }

    /// <summary>
    /// Condenses a record to two or three small lines below its task, using the same yes and no
    /// colours as the detailed view.
    /// </summary>
    private void WriteTaskGeneration(TaskGenerationRecord record)
    {
        Grey(
            $"Gen: Trigger={record.GenerationReason}, Range=[{record.MinTargetGemPrice:F1}-{record.MaxTargetGemPrice:F1}], "
                + $"TCV={FormatYesOrNo(record.IsPriceOutsideTargetRange, "orange", $"YES(iter{record.PriceRangeWideningStepCount})")}, "
                + $"RM={FormatYesOrNo(record.NoCombinationReason != null, "yellow", $"YES({record.NoCombinationReason})")}"
        );
        if (record.CustomGemPriceTarget > 0)
            Grey($"CustomGemList Target: {record.CustomGemPriceTarget}");
        Grey($"Bags: CountBag=[{string.Join(",", record.ItemCountBag)}], SetBag=[{string.Join(",", record.ItemSetBag)}]");

        void Grey(string text) => WriteLine(DetailSize, "  " + ColorText("#888888", text));
    }
}
