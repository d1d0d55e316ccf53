namespace RibbonRoom;

/// <summary>The special tasks of the story, in order.</summary>
public class StoryData
{
    public List<SpecialTaskData> SpecialTaskDataList = [];

    public static StoryData Load() => JsonUtils.DeserializeContentFile<StoryData>("tasks/story") ?? new();

    /// <summary>Returns the special task with this id, or the first one if the id is unknown.</summary>
    public SpecialTaskData? GetSpecialTaskData(int id) =>
        SpecialTaskDataList.ElementAtOrDefault(id - 1) ?? SpecialTaskDataList.FirstOrDefault();

    public int GetSpecialTaskCount() => SpecialTaskDataList.Count;

    public bool IsSpecialTaskItemSet(int itemSetId) =>
        SpecialTaskDataList.Exists(specialTask => specialTask.ItemSet == itemSetId || specialTask.SpawnerSet == itemSetId);

    /// <summary>
    /// True if the content or the remote config has no special task with this id, which means that the player has completed all of them.
    /// </summary>
    public bool IsStoryCompleted(int nextSpecialTaskId) =>
        SpecialTaskDataList.ElementAtOrDefault(nextSpecialTaskId - 1)?.GetSpecialTaskConfig() == null;
}
