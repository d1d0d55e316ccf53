using System.Text.RegularExpressions;

namespace RibbonRoom;

internal sealed partial class TaskDebugReport
{
    private const string NoData = "<i>(No data)</i>";
    private const int ListedItems = 20;
    private const int ListedCandidates = 10;

    private static string Answer(bool isYes, string color, string yes) => isYes ? Tint(color, yes) : Tint("green", "NO");

    private static string Conflict(bool isThere) => Tint(isThere ? "red" : "green", isThere);

    private static string Bag(List<int> entries) => entries.Count > 0 ? $"[{string.Join(", ", entries)}]" : "<i>empty/not tracked</i>";

    private void WriteLastGeneration()
    {
        if (Last.TriggerType == "")
        {
            Line(80, NoData);
            return;
        }
        Line(85, $"Trigger: {Last.TriggerType} ({Last.TaskSource})");
        Line(85, $"Selection: {Last.SelectedSets.Count} items from sets [{string.Join(",", Last.SelectedSets)}]");
        Line(85, $"Energy Multiplier: x{Last.CurrentEnergyMultiplier}");
        Line(85, "Bag States (at generation):");
        string bucket = Last.ItemCountBagState.Count > 0 ? $" (L{Last.ItemCountBagLevelBucket})" : "";
        Line(80, $"  ItemCountBag{bucket}: {Bag(Last.ItemCountBagState)}");
        Line(80, $"  ItemSetBag: {Bag(Last.ItemSetBagState)}");
        Line(85, $"Target Gem Range: {Gems(Last.TargetGemMin)}-{Gems(Last.TargetGemMax)}");
        Line(
            85,
            $"TCV: {Gems(Last.ControlValue)} | Applied: {Answer(Last.TcvWasApplied, "orange", $"YES (iter {Last.TcvIterationsUsed})")}"
                + $" | RangeMiss: {Answer(Last.RangeMissReason != null, "yellow", $"YES ({Last.RangeMissReason})")}"
        );
        if (Last.TcvWasApplied)
            Line(80, $"  Final Range: {Gems(Last.FinalGemMin)}-{Gems(Last.FinalGemMax)}");
        if (Last.CustomGemListTarget > 0)
            Line(80, $"  CustomGemList Target: {Last.CustomGemListTarget}");
        if (Last.FinalTask is { } task)
            WriteChoice(task);
    }

    private void WriteChoice(BoardTaskItem task)
    {
        WritePrices("Nominal Gem Values:", Last.NominalGemValues);
        WritePrices("Real Gem Values:", Last.RealGemValues);
        if (Last.ActualItemsUsed is { Count: > 0 } held)
        {
            Line(85, $"Actual Items ({held.Count}):");
            Line(75, "  " + string.Join(", ", held.Take(ListedItems).Select(item => $"{item.SetId}_{item.Level}({Gems(item.GemValue)})")));
        }
        Line(85, $"Candidates ({Last.Candidates.Count}):");
        var candidates = Last.Candidates.Select(candidate => (candidate, Mark: Tint("green", "OK")));
        var refused = Last.RefusedCandidates.Select(candidate => (candidate, Mark: Tint("red", "X")));
        foreach (var (candidate, mark) in candidates.Concat(refused).Take(ListedCandidates))
        {
            var items = candidate.Items.Select(item => $"{item.SetId}_{item.Level}:{Gems(item.RealGemIndex)}");
            Line(75, $"  {mark} Total {Gems(candidate.TotalRealGemIndex)}: {string.Join(", ", items)}");
        }
        Line(85, "FINAL TASK:");
        Line(80, $"  Task #{task.TaskNo} ({task.Difficulty})");
        Line(80, $"  Content: {Goals(task)}");
        Line(80, $"  Real Gem Index: {Gems(task.GemValue)}");
        Line(80, $"  Rewards: XP={task.XP}, Coin={task.CoinReward}, Season={task.GetSeasonPoint()}");
        Line(85, "Conflict Checks:");
        Line(80, $"  Real Gem Index Conflict: {Conflict(Last.RealGemIndexConflictDetected)}");
        Line(80, $"  Potential Remained Item Conflict: {Conflict(Last.PotentialRemainedItemConflict)}");
    }

    private void WritePrices(string title, List<ItemGemInfo> prices)
    {
        Line(85, title);
        foreach (var set in prices.GroupBy(price => price.SetId))
            Line(80, $"  Set {set.Key}: {string.Join(", ", set.Select(price => $"{price.Level}:{Gems(price.GemValue)}"))}");
    }

    private void WritePerformance()
    {
        var timings = TaskDebugDataCollector.GetTimings();
        foreach (var (step, milliseconds) in timings)
            Line(85, $"• {step}: {Tint(milliseconds > 50 ? "red" : milliseconds > 20 ? "orange" : "green", $"{milliseconds}ms")}");
        if (timings.Count > 0)
            Line(85, $"Total: {timings.Values.Sum()}ms");
        else
            Line(80, NoData);
    }

    private void WriteActiveTasks(BoardTaskEntity state)
    {
        var tasks = state.ActiveTasks.FindAll(task =>
            task.BoardTaskType is BoardTaskType.Short or BoardTaskType.GemIndex or BoardTaskType.Sweeper
        );
        int level = player!.User.Level;
        Line(80, tasks.Count == 0 ? "<i>No active dynamic tasks</i>" : $"<i>Current User Level: {level}</i>");
        foreach (var task in tasks)
        {
            string tag = $"[L{task.CreatedAtLevel}]";
            tag = task.CreatedAtLevel < 1 ? "" : " " + (task.CreatedAtLevel < level ? Tint("orange", tag) : tag);
            Line(85, $"#{task.TaskNo}{tag} ({task.Difficulty}): {Goals(task)}");
            var original = Regex.Match(task.GemIndices ?? "", "\"real\":\"([^\"]*)\"");
            Line(80, $"  GemVal: {task.GemValue:F2}{(original.Success ? " / Orig: " + original.Groups[1] : "")}");
            if (TaskDebugDataCollector.TaskGenerationHistory.TryGetValue(task.TaskNo, out var record))
                WriteHistory(record);
        }
    }

    private void WriteHistory(TaskGenerationRecord record)
    {
        Grey(
            $"Gen: Trigger={record.TriggerType}, Range=[{record.TargetGemMin:F1}-{record.TargetGemMax:F1}], "
                + $"TCV={Answer(record.TcvWasApplied, "orange", $"YES(iter{record.TcvIterationsUsed})")}, "
                + $"RM={Answer(record.RangeMissReason != null, "yellow", $"YES({record.RangeMissReason})")}"
        );
        if (record.CustomGemListTarget > 0)
            Grey($"CustomGemList Target: {record.CustomGemListTarget}");
        Grey($"Bags: CountBag=[{string.Join(",", record.ItemCountBagState)}], SetBag=[{string.Join(",", record.ItemSetBagState)}]");

        void Grey(string text) => Line(75, "  " + Tint("#888888", text));
    }
}
