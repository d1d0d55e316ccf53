using System.Collections.Concurrent;

namespace RibbonRoom;

/// <summary>The clips at hand. A worker brings the effects while the game starts; a tune waits until it is asked for.</summary>
public sealed class SoundBank(SoundBook book)
{
    private readonly ConcurrentDictionary<string, AudioClip> _clips = new();
    private readonly HashSet<string> _asked = [];

    // Whatever changes a sound besides its recipe: the instruments, and the code that plays them.
    private readonly Lazy<string> _orchestra = new(() =>
        $"{typeof(Synthesizer).Module.ModuleVersionId} {JsonConvert.SerializeObject(book.Instruments)}"
    );

    public AudioClip? Find(string name)
    {
        if (_clips.TryGetValue(name, out var clip))
            return clip;
        // The music asks in every frame.
        if (Audio.HasDevice && _asked.Add(name))
            BringTune(name);
        return null;
    }

    private void BringTune(string name)
    {
        if ((book.Recipes.GetValueOrDefault(name) ?? SoundBook.ReadTune(name)) is { Loop: true } tune)
            BackgroundJobs.Run(() => Bring(name, tune)).Forget();
    }

    /// <summary>A late tune fades in unnoticed, but a late effect is lost.</summary>
    public void BringEffects()
    {
        foreach (var (name, recipe) in book.Recipes.Where(entry => !entry.Value.Loop))
            Bring(name, recipe);
    }

    private void Bring(string name, SoundRecipe recipe) =>
        _clips[name] = AudioClip.Keep(name, $"{_orchestra.Value} {JsonConvert.SerializeObject(recipe)}", () =>
            Synthesizer.Render(recipe, book.Instruments)
        );
}
