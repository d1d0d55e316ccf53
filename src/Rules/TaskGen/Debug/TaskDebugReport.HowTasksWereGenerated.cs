using System.Text.RegularExpressions;

namespace RibbonRoom;

internal sealed partial class TaskDebugReport
{
    private const string NoDataText = "<i>(No data)</i>";
    private const int MaxListedItems = 20;
    private const int MaxListedItemCombinations = 10;

    public static string GetLastGenerationSummary()
    {
        var last = LastTaskGeneration;
        List<string> lines =
        [
            "=== LAST TASK GENERATION ===",
            $"Trigger: {last.GenerationReason}",
            $"Source: {last.TaskSourceForAnalytics}",
            $"Items: {last.GeneratedTask?.SplitIntoSingleItemGoals().Count ?? 0}",
            $"Sets: {string.Join(", ", last.SelectedItemSetIds)}",
            $"Target Range: {last.RequestedMinGemPrice:F1} - {last.RequestedMaxGemPrice:F1}",
            $"Energy Multiplier: x{last.CurrentEnergyMultiplier}",
            "",
            "=== PERFORMANCE ===",
            .. TaskDebugRecorder.GetDurationMsByGenerationStep().Select(timing => $"{timing.Key}: {timing.Value}ms"),
        ];
        if (last.GeneratedTask is { } task)
            lines.AddRange(
                "",
                "=== FINAL TASK ===",
                $"Task #{task.TaskNo}",
                $"Difficulty: {task.Difficulty}",
                $"Total Real Gem: {task.GemValue:F1}",
                $"Rewards: XP={task.XP}, Coin={task.CoinReward}"
            );
        lines.AddRange(
            "",
            "=== CONFLICT CHECKS ===",
            $"Real Gem Index Conflict: {last.IsPriceOutsideWidenedRange}",
            $"Remained Item Conflict: {last.UsesItemsNeededByOtherTasks}"
        );
        return string.Concat(lines.Select(line => line + "\n"));
    }

    private static string FormatYesOrNo(bool isYes, string yesColor, string yesText) =>
        isYes ? ColorText(yesColor, yesText) : ColorText("green", "NO");

    private static string FormatFlagInRedIfTrue(bool hasConflict) => ColorText(hasConflict ? "red" : "green", hasConflict);

    private static string FormatShuffleBagContents(List<int> bagContents) =>
        bagContents.Count > 0 ? $"[{string.Join(", ", bagContents)}]" : "<i>empty/not tracked</i>";

    private void WriteLastTaskGeneration()
    {
        if (LastTaskGeneration.GenerationReason == "")
        {
            WriteLine(TextFontSizePercent, NoDataText);
            return;
        }
        WriteItemSetSelection();
        WriteGemPriceRanges();
        if (LastTaskGeneration.GeneratedTask is not { } task)
            return;
        WriteItemPrices();
        WriteCandidateItemCombinations();
        WriteGeneratedTask(task);
    }

    private void WriteItemSetSelection()
    {
        WriteLine(HeadingFontSizePercent, $"Trigger: {LastTaskGeneration.GenerationReason} ({LastTaskGeneration.TaskSourceForAnalytics})");
        WriteLine(
            HeadingFontSizePercent,
            $"Selection: {LastTaskGeneration.SelectedItemSetIds.Count} items from sets [{string.Join(",", LastTaskGeneration.SelectedItemSetIds)}]"
        );
        WriteLine(HeadingFontSizePercent, $"Energy Multiplier: x{LastTaskGeneration.CurrentEnergyMultiplier}");
        WriteLine(HeadingFontSizePercent, "Bag States (at generation):");
        string playerLevelOfBag =
            LastTaskGeneration.ItemCountsLeftInShuffleBag.Count > 0 ? $" (L{LastTaskGeneration.ItemCountConfigLevel})" : "";
        WriteLine(
            TextFontSizePercent,
            $"  ItemCountBag{playerLevelOfBag}: {FormatShuffleBagContents(LastTaskGeneration.ItemCountsLeftInShuffleBag)}"
        );
        WriteLine(TextFontSizePercent, $"  ItemSetBag: {FormatShuffleBagContents(LastTaskGeneration.ItemSetIdsLeftInShuffleBag)}");
    }

    private void WriteGemPriceRanges()
    {
        WriteLine(
            HeadingFontSizePercent,
            $"Target Gem Range: {FormatGems(LastTaskGeneration.RequestedMinGemPrice)}-{FormatGems(LastTaskGeneration.RequestedMaxGemPrice)}"
        );
        WriteLine(
            HeadingFontSizePercent,
            $"TCV: {FormatGems(LastTaskGeneration.PriceRangeWideningPerStep)} | Applied: {FormatYesOrNo(LastTaskGeneration.WasPriceRangeWideningNeeded, "orange", $"YES (iter {LastTaskGeneration.PriceRangeWideningStepCount})")}"
                + $" | RangeMiss: {FormatYesOrNo(LastTaskGeneration.ReasonForNoItemCombination != null, "yellow", $"YES ({LastTaskGeneration.ReasonForNoItemCombination})")}"
        );
        if (LastTaskGeneration.WasPriceRangeWideningNeeded)
            WriteLine(
                TextFontSizePercent,
                $"  Final Range: {FormatGems(LastTaskGeneration.MinGemPriceOfWidenedRange)}-{FormatGems(LastTaskGeneration.MaxGemPriceOfWidenedRange)}"
            );
        if (LastTaskGeneration.ConfiguredGemPriceOfTask > 0)
            WriteLine(TextFontSizePercent, $"  CustomGemList Target: {LastTaskGeneration.ConfiguredGemPriceOfTask}");
    }

    private void WriteItemPrices()
    {
        WriteGemPricesPerItemSet("Nominal Gem Values:", LastTaskGeneration.GemPricesIgnoringOwnedItems);
        WriteGemPricesPerItemSet("Real Gem Values:", LastTaskGeneration.GemPricesReducedByOwnedItems);
        if (LastTaskGeneration.OwnedItemGemPrices is not { Count: > 0 } ownedItems)
            return;
        WriteLine(HeadingFontSizePercent, $"Actual Items ({ownedItems.Count}):");
        var listedItems = ownedItems.Take(MaxListedItems).Select(item => $"{item.ItemSetId}_{item.Level}({FormatGems(item.GemPrice)})");
        WriteLine(DetailFontSizePercent, "  " + string.Join(", ", listedItems));
    }

    private void WriteCandidateItemCombinations()
    {
        WriteLine(HeadingFontSizePercent, $"Candidates ({LastTaskGeneration.CandidateCombinations.Count}):");
        var candidates = LastTaskGeneration.CandidateCombinations.Select(candidate => (candidate, Mark: ColorText("green", "OK")));
        var rejected = LastTaskGeneration.RejectedCombinations.Select(candidate => (candidate, Mark: ColorText("red", "X")));
        foreach (var (candidate, mark) in candidates.Concat(rejected).Take(MaxListedItemCombinations))
        {
            var items = candidate.Items.Select(item => $"{item.SetId}_{item.Level}:{FormatGems(item.GemPriceReducedByOwnedItems)}");
            WriteLine(
                DetailFontSizePercent,
                $"  {mark} Total {FormatGems(candidate.GemPriceReducedByOwnedItems)}: {string.Join(", ", items)}"
            );
        }
    }

    private void WriteGeneratedTask(CustomerTask task)
    {
        WriteLine(HeadingFontSizePercent, "FINAL TASK:");
        WriteLine(TextFontSizePercent, $"  Task #{task.TaskNo} ({task.Difficulty})");
        WriteLine(TextFontSizePercent, $"  Content: {FormatGoals(task)}");
        WriteLine(TextFontSizePercent, $"  Real Gem Index: {FormatGems(task.GemValue)}");
        WriteLine(TextFontSizePercent, $"  Rewards: XP={task.XP}, Coin={task.CoinReward}, Season={task.GetSeasonPointsWithMultiplier()}");
        WriteLine(HeadingFontSizePercent, "Conflict Checks:");
        WriteLine(
            TextFontSizePercent,
            $"  Real Gem Index Conflict: {FormatFlagInRedIfTrue(LastTaskGeneration.IsPriceOutsideWidenedRange)}"
        );
        WriteLine(
            TextFontSizePercent,
            $"  Potential Remained Item Conflict: {FormatFlagInRedIfTrue(LastTaskGeneration.UsesItemsNeededByOtherTasks)}"
        );
    }

    private void WriteGemPricesPerItemSet(string title, List<ItemGemPrice> prices)
    {
        WriteLine(HeadingFontSizePercent, title);
        foreach (var set in prices.GroupBy(price => price.ItemSetId))
            WriteLine(
                TextFontSizePercent,
                $"  Set {set.Key}: {string.Join(", ", set.Select(price => $"{price.Level}:{FormatGems(price.GemPrice)}"))}"
            );
    }

    private void WriteDurationsOfGenerationSteps()
    {
        var timings = TaskDebugRecorder.GetDurationMsByGenerationStep();
        foreach (var (step, milliseconds) in timings)
        {
            string color = milliseconds switch
            {
                > 50 => "red",
                > 20 => "orange",
                _ => "green",
            };
            WriteLine(HeadingFontSizePercent, $"• {step}: {ColorText(color, $"{milliseconds}ms")}");
        }
        if (timings.Count > 0)
            WriteLine(HeadingFontSizePercent, $"Total: {timings.Values.Sum()}ms");
        else
            WriteLine(TextFontSizePercent, NoDataText);
    }

    private void WriteActiveTasks(SavedTasksEntity savedTasks)
    {
        var tasks = savedTasks.ActiveTasks.FindAll(task =>
            task.BoardTaskType is BoardTaskType.Short or BoardTaskType.GemIndex or BoardTaskType.Sweeper
        );
        int level = player!.User.Level;
        WriteLine(TextFontSizePercent, tasks.Count == 0 ? "<i>No active dynamic tasks</i>" : $"<i>Current User Level: {level}</i>");
        foreach (var task in tasks)
        {
            WriteLine(
                HeadingFontSizePercent,
                $"#{task.TaskNo}{FormatPlayerLevelAtCreation(task, level)} ({task.Difficulty}): {FormatGoals(task)}"
            );
            WriteLine(TextFontSizePercent, $"  GemVal: {task.GemValue:F2}{FormatGemPriceAtCreation(task)}");
            if (TaskDebugRecorder.RecordsByTaskNumber.TryGetValue(task.TaskNo, out var record))
                WriteTaskGeneration(record);
        }
    }

    private static string FormatPlayerLevelAtCreation(CustomerTask task, int currentPlayerLevel)
    {
        if (task.CreatedAtLevel < 1)
            return "";
        string text = $"[L{task.CreatedAtLevel}]";
        return " " + (task.CreatedAtLevel < currentPlayerLevel ? ColorText("orange", text) : text);
    }

    private static string FormatGemPriceAtCreation(CustomerTask task)
    {
        var priceInJson = Regex.Match(task.GemIndices ?? "", "\"real\":\"([^\"]*)\"");
        return priceInJson.Success ? " / Orig: " + priceInJson.Groups[1] : "";
    }

    private void WriteTaskGeneration(TaskDebugRecord record)
    {
        Grey(
            $"Gen: Trigger={record.GenerationReason}, Range=[{record.RequestedMinGemPrice:F1}-{record.RequestedMaxGemPrice:F1}], "
                + $"TCV={FormatYesOrNo(record.WasPriceRangeWideningNeeded, "orange", $"YES(iter{record.PriceRangeWideningStepCount})")}, "
                + $"RM={FormatYesOrNo(record.ReasonForNoItemCombination != null, "yellow", $"YES({record.ReasonForNoItemCombination})")}"
        );
        if (record.ConfiguredGemPriceOfTask > 0)
            Grey($"CustomGemList Target: {record.ConfiguredGemPriceOfTask}");
        Grey(
            $"Bags: CountBag=[{string.Join(",", record.ItemCountsLeftInShuffleBag)}], SetBag=[{string.Join(",", record.ItemSetIdsLeftInShuffleBag)}]"
        );

        void Grey(string text) => WriteLine(DetailFontSizePercent, "  " + ColorText("#888888", text));
    }
}
