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
        Assets.ReadTextOrNull(musicName + ".json") is { } text ? ParseSoundRecipe(text) : null;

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
