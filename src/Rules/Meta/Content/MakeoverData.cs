/*
 * Holds the makeover's characters and visuals, and joins them to a task table that is supplied
 * separately. TaskVisuals must be filled before SetTaskTable runs, because only that call links
 * tasks to their visuals. The finders then search by character level.
 */
namespace RibbonRoom;

/// <summary>The characters and tasks of the makeover, from the content and the balance config.</summary>
public partial class MakeoverData
{
    public List<CharacterProfile> Characters = [];
    public List<MakeoverTaskVisuals> TaskVisuals = [];
    public List<CharacterVisuals> CharacterVisuals = [];
    public MakeoverChestSprites ChestSprites = new();
    public DefaultAvatarPortraits DefaultAvatarPortraits = new();

    [JsonIgnore]
    public MakeoverTaskTable TaskTable { get; private set; } = new();

    public void SetTaskTable(MakeoverTaskTable? taskTable)
    {
        TaskTable = taskTable ?? new();
        // A lookup accepts duplicate keys and returns an empty sequence for a missing one, so the
        // first match wins and a task without visuals gets null.
        var assets = TaskVisuals.ToLookup(data => (data.CharacterLevel, data.TaskNo));
        foreach (var task in TaskTable.MetaTasks)
            task.Visuals = assets[(task.Level, task.TaskNo)].FirstOrDefault();
    }

    public List<MakeoverTask> GetTasksOfCharacter(int characterLevel) => TaskTable.MetaTasks.FindAll(task => task.Level == characterLevel);

    public MakeoverTask? FindTask(int characterLevel, int taskNo) =>
        TaskTable.MetaTasks.Find(task => task.Level == characterLevel && task.TaskNo == taskNo);

    public CharacterProfile? FindCharacter(int characterLevel) => Characters.Find(character => character.CharacterLevel == characterLevel);
}
