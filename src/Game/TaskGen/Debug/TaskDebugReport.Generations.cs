using System.Text.RegularExpressions;

namespace RibbonRoom;

internal sealed partial class TaskDebugReport
{
    private const string NoDataText = "<i>(No data)</i>";
    private const int MaxListedItems = 20;
    private const int MaxListedCandidates = 10;

    private static string FormatYesOrNo(bool isYes, string color, string yesText) =>
        isYes ? ColorText(color, yesText) : ColorText("green", "NO");

    private static string FormatConflict(bool hasConflict) => ColorText(hasConflict ? "red" : "green", hasConflict);

    private static string FormatBag(List<int> entries) =>
        entries.Count > 0 ? $"[{string.Join(", ", entries)}]" : "<i>empty/not tracked</i>";

    private void WriteLastGeneration()
    {
        if (LastGeneration.GenerationReason == "")
        {
            WriteLine(TextSize, NoDataText);
            return;
        }
        WriteLine(HeadingSize, $"Trigger: {LastGeneration.GenerationReason} ({LastGeneration.TaskSource})");
        WriteLine(
            HeadingSize,
            $"Selection: {LastGeneration.SelectedItemSetIds.Count} items from sets [{string.Join(",", LastGeneration.SelectedItemSetIds)}]"
        );
        WriteLine(HeadingSize, $"Energy Multiplier: x{LastGeneration.CurrentEnergyMultiplier}");
        WriteLine(HeadingSize, "Bag States (at generation):");
        string bucket = LastGeneration.ItemCountBag.Count > 0 ? $" (L{LastGeneration.ConfigLevelOfItemCountBag})" : "";
        WriteLine(TextSize, $"  ItemCountBag{bucket}: {FormatBag(LastGeneration.ItemCountBag)}");
        WriteLine(TextSize, $"  ItemSetBag: {FormatBag(LastGeneration.ItemSetBag)}");
        WriteLine(HeadingSize, $"Target Gem Range: {FormatGems(LastGeneration.TargetGemMin)}-{FormatGems(LastGeneration.TargetGemMax)}");
        WriteLine(
            HeadingSize,
            $"TCV: {FormatGems(LastGeneration.RangeWideningShare)} | Applied: {FormatYesOrNo(LastGeneration.IsPriceOutsideTargetRange, "orange", $"YES (iter {LastGeneration.RangeWideningStepCount})")}"
                + $" | RangeMiss: {FormatYesOrNo(LastGeneration.NoCandidateReason != null, "yellow", $"YES ({LastGeneration.NoCandidateReason})")}"
        );
        if (LastGeneration.IsPriceOutsideTargetRange)
            WriteLine(TextSize, $"  Final Range: {FormatGems(LastGeneration.WidenedGemMin)}-{FormatGems(LastGeneration.WidenedGemMax)}");
        if (LastGeneration.CustomGemTarget > 0)
            WriteLine(TextSize, $"  CustomGemList Target: {LastGeneration.CustomGemTarget}");
        if (LastGeneration.GeneratedTask is { } task)
            WriteGeneratedTask(task);
    }

    private void WriteGeneratedTask(BoardTaskItem task)
    {
        WritePrices("Nominal Gem Values:", LastGeneration.FullGemPrices);
        WritePrices("Real Gem Values:", LastGeneration.RemainingGemPrices);
        if (LastGeneration.HeldItems is { Count: > 0 } held)
        {
            WriteLine(HeadingSize, $"Actual Items ({held.Count}):");
            WriteLine(
                DetailSize,
                "  "
                    + string.Join(", ", held.Take(MaxListedItems).Select(item => $"{item.SetId}_{item.Level}({FormatGems(item.GemPrice)})"))
            );
        }
        WriteLine(HeadingSize, $"Candidates ({LastGeneration.Candidates.Count}):");
        var candidates = LastGeneration.Candidates.Select(candidate => (candidate, Mark: ColorText("green", "OK")));
        var rejected = LastGeneration.RejectedCandidates.Select(candidate => (candidate, Mark: ColorText("red", "X")));
        foreach (var (candidate, mark) in candidates.Concat(rejected).Take(MaxListedCandidates))
        {
            var items = candidate.Items.Select(item => $"{item.SetId}_{item.Level}:{FormatGems(item.RemainingGemPrice)}");
            WriteLine(DetailSize, $"  {mark} Total {FormatGems(candidate.RemainingGemPrice)}: {string.Join(", ", items)}");
        }
        WriteLine(HeadingSize, "FINAL TASK:");
        WriteLine(TextSize, $"  Task #{task.TaskNo} ({task.Difficulty})");
        WriteLine(TextSize, $"  Content: {FormatGoals(task)}");
        WriteLine(TextSize, $"  Real Gem Index: {FormatGems(task.GemValue)}");
        WriteLine(TextSize, $"  Rewards: XP={task.XP}, Coin={task.CoinReward}, Season={task.GetMultipliedSeasonPoints()}");
        WriteLine(HeadingSize, "Conflict Checks:");
        WriteLine(TextSize, $"  Real Gem Index Conflict: {FormatConflict(LastGeneration.IsPriceOutsideWidenedRange)}");
        WriteLine(TextSize, $"  Potential Remained Item Conflict: {FormatConflict(LastGeneration.UsesItemsNeededByOtherTasks)}");
    }

    private void WritePrices(string title, List<ItemGemPrice> prices)
    {
        WriteLine(HeadingSize, title);
        foreach (var set in prices.GroupBy(price => price.SetId))
            WriteLine(
                TextSize,
                $"  Set {set.Key}: {string.Join(", ", set.Select(price => $"{price.Level}:{FormatGems(price.GemPrice)}"))}"
            );
    }

    private void WritePerformance()
    {
        var timings = TaskDebugDataCollector.GetMillisecondsByStep();
        foreach (var (step, milliseconds) in timings)
        {
            string color = milliseconds switch
            {
                > 50 => "red",
                > 20 => "orange",
                _ => "green",
            };
            WriteLine(HeadingSize, $"• {step}: {ColorText(color, $"{milliseconds}ms")}");
        }
        if (timings.Count > 0)
            WriteLine(HeadingSize, $"Total: {timings.Values.Sum()}ms");
        else
            WriteLine(TextSize, NoDataText);
    }

    private void WriteActiveTasks(BoardTaskEntity state)
    {
        var tasks = state.ActiveTasks.FindAll(task =>
            task.BoardTaskType is BoardTaskType.Short or BoardTaskType.GemIndex or BoardTaskType.Sweeper
        );
        int level = player!.User.Level;
        WriteLine(TextSize, tasks.Count == 0 ? "<i>No active dynamic tasks</i>" : $"<i>Current User Level: {level}</i>");
        foreach (var task in tasks)
        {
            WriteLine(HeadingSize, $"#{task.TaskNo}{FormatCreationLevel(task, level)} ({task.Difficulty}): {FormatGoals(task)}");
            var originalPrice = Regex.Match(task.GemIndices ?? "", "\"real\":\"([^\"]*)\"");
            string originalPriceText = originalPrice.Success ? " / Orig: " + originalPrice.Groups[1] : "";
            WriteLine(TextSize, $"  GemVal: {task.GemValue:F2}{originalPriceText}");
            if (TaskDebugDataCollector.GenerationsByTaskNo.TryGetValue(task.TaskNo, out var record))
                WriteGeneration(record);
        }
    }

    private static string FormatCreationLevel(BoardTaskItem task, int playerLevel)
    {
        if (task.CreatedAtLevel < 1)
            return "";
        string text = $"[L{task.CreatedAtLevel}]";
        return " " + (task.CreatedAtLevel < playerLevel ? ColorText("orange", text) : text);
    }

    private void WriteGeneration(TaskGenerationRecord record)
    {
        Grey(
            $"Gen: Trigger={record.GenerationReason}, Range=[{record.TargetGemMin:F1}-{record.TargetGemMax:F1}], "
                + $"TCV={FormatYesOrNo(record.IsPriceOutsideTargetRange, "orange", $"YES(iter{record.RangeWideningStepCount})")}, "
                + $"RM={FormatYesOrNo(record.NoCandidateReason != null, "yellow", $"YES({record.NoCandidateReason})")}"
        );
        if (record.CustomGemTarget > 0)
            Grey($"CustomGemList Target: {record.CustomGemTarget}");
        Grey($"Bags: CountBag=[{string.Join(",", record.ItemCountBag)}], SetBag=[{string.Join(",", record.ItemSetBag)}]");

        void Grey(string text) => WriteLine(DetailSize, "  " + ColorText("#888888", text));
    }
}
