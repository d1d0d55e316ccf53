using Newtonsoft.Json;

namespace Groundwork;

/// <summary>The content of <c>content/sounds</c>: the instruments and the recipes of all clips.</summary>
public sealed record SoundLibrary(Dictionary<string, Instrument> Instruments, Dictionary<string, SoundRecipe> Recipes)
{
    private const string MusicFile = "tune.json";

    private static readonly JsonSerializerSettings StrictSettings = new() { MissingMemberHandling = MissingMemberHandling.Error };

    /// <summary>The names of the music in the folders of events. Each is the path of its file without the extension.</summary>
    public static IEnumerable<string> EventMusicNames => Assets.ListFiles("events", MusicFile).Select(file => file[..^".json".Length]);

    /// <summary>Reads the recipe of an event's music, or returns null if there is no such file.</summary>
    public static SoundRecipe? ReadMusicRecipe(string place) =>
        Assets.ReadTextOrNull(place + ".json") is { } text ? ParseRecipe(text) : null;

    public static SoundRecipe ParseRecipe(string text) => JsonConvert.DeserializeObject<SoundRecipe>(text, StrictSettings)!;

    public static SoundLibrary Load()
    {
        var recipes = new Dictionary<string, SoundRecipe>();
        foreach (var file in Assets.ListFiles("sounds/effects", "*.json").Concat(Assets.ListFiles("sounds/music", "*.json")))
        {
            foreach (var (name, recipe) in Assets.ReadJson<Dictionary<string, SoundRecipe>>(file, StrictSettings))
            {
                if (recipe.Ladder is [])
                    recipes.Add(name, recipe);
                foreach (var (index, semitones) in recipe.Ladder.Index())
                    recipes.Add(GetLadderClipName(name, index + 1), recipe with { Transpose = semitones });
            }
        }
        return new SoundLibrary(Assets.ReadJson<Dictionary<string, Instrument>>("sounds/instruments.json", StrictSettings), recipes);
    }

    public static string GetLadderClipName(string name, int rung) => $"{name}_{rung}";
}
