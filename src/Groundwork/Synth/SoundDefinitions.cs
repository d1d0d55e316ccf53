using Newtonsoft.Json;

namespace Groundwork;

/// <summary>The content of <c>content/sounds</c>: the instruments and the recipes of all clips.</summary>
public sealed record SoundDefinitions(
    Dictionary<string, SynthesizedInstrument> InstrumentsByName,
    Dictionary<string, SynthesizedSoundRecipe> SoundRecipesByName
)
{
    private const string EventMusicFileName = "tune.json";

    private static readonly JsonSerializerSettings StrictJsonSettings = new() { MissingMemberHandling = MissingMemberHandling.Error };

    /// <summary>The paths of the events' music files, without their extension.</summary>
    public static IEnumerable<string> EventMusicNames =>
        Assets.ListFiles("events", EventMusicFileName).Select(file => file[..^".json".Length]);

    /// <summary>Reads the recipe of an event's music, or returns null if there is no such file.</summary>
    public static SynthesizedSoundRecipe? ReadEventMusicRecipe(string musicName) =>
        Assets.ParseOrNull(musicName + ".json", ParseSoundRecipe);

    public static SynthesizedSoundRecipe ParseSoundRecipe(string text) =>
        JsonConvert.DeserializeObject<SynthesizedSoundRecipe>(text, StrictJsonSettings)!;

    public static SoundDefinitions Load()
    {
        var recipes = new Dictionary<string, SynthesizedSoundRecipe>();
        foreach (var file in Assets.ListFiles("sounds/effects", "*.json").Concat(Assets.ListFiles("sounds/music", "*.json")))
        {
            foreach (var (name, recipe) in Assets.ReadJson<Dictionary<string, SynthesizedSoundRecipe>>(file, StrictJsonSettings))
            {
                if (recipe.Ladder is [])
                    recipes.Add(name, recipe);
                foreach (var (index, semitones) in recipe.Ladder.Index())
                    recipes.Add(GetNumberedClipName(name, index + 1), recipe with { Transpose = semitones });
            }
        }
        return new SoundDefinitions(
            Assets.ReadJson<Dictionary<string, SynthesizedInstrument>>("sounds/instruments.json", StrictJsonSettings),
            recipes
        );
    }

    public static string GetNumberedClipName(string name, int number) => $"{name}_{number}";
}

/// <summary>The recipe from which a sound clip is synthesized. Its notation is explained in <c>content/sounds/README.md</c>.</summary>
public sealed record SynthesizedSoundRecipe
{
    /// <summary>The duration of one step in seconds. Each word of a track lasts one step.</summary>
    public float Step { get; init; } = 0.06f;

    /// <summary>The delay of every second step, as a fraction of a step.</summary>
    public float Swing { get; init; }

    /// <summary>The difference from the standard loudness in decibels.</summary>
    public float Level { get; init; }

    public float Reverb { get; init; } = 0.2f;
    public bool Loop { get; init; }
    public int Transpose { get; init; }

    /// <summary>The transpositions in semitones. Each becomes a separate clip. If the list is empty, there is only one clip.</summary>
    public int[] Ladder { get; init; } = [];

    /// <summary>The number of steps in a bar.</summary>
    public int Bar { get; init; } = 8;

    /// <summary>The notes of each chord, starting with the lowest.</summary>
    public Dictionary<string, string> Chords { get; init; } = [];

    /// <summary>The chord for each bar.</summary>
    public string Harmony { get; init; } = "";

    public Dictionary<string, string> Phrases { get; init; } = [];

    /// <summary>The tracks. Each has the format "instrument gain: notes".</summary>
    public string[] Tracks { get; init; } = [];
}
