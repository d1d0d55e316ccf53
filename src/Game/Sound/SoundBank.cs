using System.Collections.Concurrent;

namespace RibbonRoom;

/// <summary>The clips at hand. A worker brings the effects while the game starts; a tune waits until it is asked for.</summary>
public sealed class SoundBank(SoundLibrary book)
{
    private readonly ConcurrentDictionary<string, AudioClip> _clipsByName = new();
    private readonly HashSet<string> _requestedNames = [];

    // Whatever changes a sound besides its recipe: the instruments, and the code that plays them.
    private readonly Lazy<string> _instrumentsFingerprint = new(() =>
        $"{typeof(Synthesizer).Module.ModuleVersionId} {JsonConvert.SerializeObject(book.Instruments)}"
    );

    public AudioClip? FindClip(string name)
    {
        if (_clipsByName.TryGetValue(name, out var clip))
            return clip;
        // The music asks in every frame.
        var isFirstRequest = Audio.HasDevice && _requestedNames.Add(name);
        if (isFirstRequest)
            LoadMusic(name);
        return null;
    }

    private void LoadMusic(string name)
    {
        var recipe = book.Recipes.GetValueOrDefault(name) ?? SoundLibrary.ReadMusic(name);
        if (recipe is { Loop: true })
            BackgroundJobs.Run(() => LoadClip(name, recipe)).FireAndForget();
    }

    /// <summary>A late tune fades in unnoticed, but a late effect is lost.</summary>
    public void LoadEffects()
    {
        foreach (var (name, recipe) in book.Recipes.Where(entry => !entry.Value.Loop))
            LoadClip(name, recipe);
    }

    private void LoadClip(string name, SoundRecipe recipe)
    {
        var fingerprint = $"{_instrumentsFingerprint.Value} {JsonConvert.SerializeObject(recipe)}";
        _clipsByName[name] = AudioClip.GetOrCreate(name, fingerprint, () => Synthesizer.Render(recipe, book.Instruments));
    }
}
