using Newtonsoft.Json;

namespace Groundwork;

/// <summary>All of <c>content/sounds</c>: the instruments, and a recipe for each clip.</summary>
public sealed record SoundLibrary(Dictionary<string, Instrument> Instruments, Dictionary<string, SoundRecipe> Recipes)
{
    private const string MusicFile = "tune.json";

    private static readonly JsonSerializerSettings StrictSettings = new() { MissingMemberHandling = MissingMemberHandling.Error };

    /// <summary>The tunes that events bring in their folders, each named by its place.</summary>
    public static IEnumerable<string> EventMusicNames => Assets.ListFiles("events", MusicFile).Select(file => file[..^".json".Length]);

    /// <summary>None for a name that is no place of a tune.</summary>
    public static SoundRecipe? ReadMusic(string place) => Assets.ReadTextOrNull(place + ".json") is { } text ? ParseRecipe(text) : null;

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
