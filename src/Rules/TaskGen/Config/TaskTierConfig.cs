namespace RibbonRoom;

/// <summary>The config for players whose task rating is at least <see cref="MinTaskRating"/>.</summary>
public class TaskTierConfig
{
    public int MinTaskRating;
    public int BackupTaskCount;
    public List<int>? BackupTaskCooldownSeconds;
    public float TaskContentControlValue;
    public List<TaskSlotConfig>? TaskTypes;
    public int ResetTasksVersion;
    public int ResetCountdownVersion;
    public int PurgeLevelVersion;

    internal bool HasTaskSlots => TaskTypes?.Exists(kind => kind.SlotCount > 0) == true;

    internal int TotalSlotCount
    {
        get
        {
            int total = 0;
            foreach (var slotConfig in TaskTypes ?? [])
                total += slotConfig.SlotCount;
            return total;
        }
    }

    public TaskSlotConfig? FindSlotConfig(TaskDifficulty difficulty)
    {
        foreach (var slotConfig in TaskTypes ?? [])
        {
            if (slotConfig.DifficultyType == difficulty)
                return slotConfig;
        }
        return null;
    }

    /// <summary>
    /// The cooldown depends on how many backup tasks were added in a row. The last configured value also applies to all further ones.
    /// </summary>
    public int GetBackupTaskCooldownSeconds(int cooldownIndex) =>
        BackupTaskCooldownSeconds![Math.Min(cooldownIndex, BackupTaskCooldownSeconds.Count - 1)];

    /// <summary>The rating service uses this checksum to distinguish between configs.</summary>
    public int ComputeTaskSlotChecksum()
    {
        var slotTexts = (TaskTypes ?? []).OrderBy(model => model.DifficultyType).Select(GetChecksumText);
        return Crc32.Compute(System.Text.Encoding.UTF8.GetBytes(string.Join("|", slotTexts)));
    }

    private static string GetChecksumText(TaskSlotConfig slotConfig)
    {
        var customGems = slotConfig.CustomGemList;
        string gemText = customGems is { Count: > 0 }
            ? $"[{string.Join(",", customGems.Order())}]"
            : $"{slotConfig.GemMin}-{slotConfig.GemMax}";
        return $"{(int)slotConfig.DifficultyType}:{slotConfig.SlotCount}:{gemText}";
    }
}

/// <summary>Slots for generated tasks of one difficulty, with the range of gem prices for these tasks.</summary>
public class TaskSlotConfig
{
    public TaskDifficulty DifficultyType;

    [JsonProperty(Required = Required.Always)]
    public int SlotCount;
    public int GemMin;
    public int GemMax;
    public int CooldownSecond;

    /// <summary>
    /// If true, the gem price of a task is picked at random from the range. If false, the prices in <see cref="CustomGemList"/> are used
    /// one after the other.
    /// </summary>
    public bool IsRandom = true;
    public float CustomGemTolerance;
    public List<int>? CustomGemList;

    internal List<int>? CustomGemPrices => !IsRandom && CustomGemList is { Count: > 0 } ? CustomGemList : null;

    internal (int Min, int Max) GemPriceRange => CustomGemPrices is { } targets ? (targets.Min(), targets.Max()) : (GemMin, GemMax);

    internal long CooldownMs => CooldownSecond * 1000L;
}
