/*
 * Holds the story's chapters, loaded from a JSON file, and finds a chapter by its place in the
 * list, counted from 1.
 */
namespace RibbonRoom;

/// <summary>The story's chapters in order.</summary>
public partial class StoryData
{
    public List<SpecialTaskData> SpecialTaskDataList = [];

    /// <summary>
    /// Without a readable result the story is empty, and GetSpecialTaskData then returns null.
    /// </summary>
    public static StoryData Load() => JsonUtils.LoadFromFile<StoryData>("tasks/story") ?? new();

    /// <summary>An unknown number gives the first chapter.</summary>
    public SpecialTaskData? GetSpecialTaskData(int id) =>
        SpecialTaskDataList.ElementAtOrDefault(id - 1) ?? SpecialTaskDataList.FirstOrDefault();

    public int GetSpecialTaskCount() => SpecialTaskDataList.Count;

    public bool IsSpecialTaskItem(int setID) =>
        SpecialTaskDataList.Exists(chapter => chapter.ItemSet == setID || chapter.SpawnerSet == setID);
}
