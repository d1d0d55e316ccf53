namespace VevazAzovaz.TaskGen;

/// <summary>The task slots and backups of one rating tier of a level.</summary>
public class TaskTierConfig
{
    public int MinTaskRating;
    public int BackupTaskCount;
    public List<int>? BackupTaskCooldownSeconds;
    public float TaskContentControlValue;
    public List<BoardTaskDifficultyTypeModel>? TaskTypes;
    public int ResetTasksVersion;
    public int ResetCountdownVersion;
    public int PurgeLevelVersion;

    public static int ComputeCrc32(ReadOnlySpan<byte> data)
    {
        uint crc = uint.MaxValue;
        foreach (byte value in data)
        {
            crc ^= value;
            for (int bit = 0; bit < 8; bit++)
                crc = (crc >> 1) ^ ((crc & 1) * 0xEDB88320);
        }
        return (int)~crc;
    }

    /// <summary>A checksum of the slots, by which the rating service tells balances apart.</summary>
    public int ComputeTaskVersion()
    {
        var kinds = (TaskTypes ?? []).OrderBy(kind => kind.DifficultyType).Select(kind => $"{(int)kind.DifficultyType}:{kind.SlotCount}:"
            + (kind.CustomGemList is { Count: > 0 } gems ? $"[{string.Join(",", gems.Order())}]" : $"{kind.GemMin}-{kind.GemMax}"));
        return ComputeCrc32(System.Text.Encoding.UTF8.GetBytes(string.Join("|", kinds)));
    }
}

/// <summary>The slots of one difficulty and the price range of their tasks.</summary>
public class BoardTaskDifficultyTypeModel
{
    public BoardTaskDifficultyType DifficultyType;
    public int SlotCount;
    public int GemMin;
    public int GemMax;
    public int CooldownSecond;

    /// <summary>When false, the slots aim at the values of <see cref="CustomGemList"/> in turn.</summary>
    public bool IsRandom = true;
    public float CustomGemTolerance;
    public List<int>? CustomGemList;
}
