using System.Collections.Concurrent;

namespace RibbonRoom;

/// <summary>
/// The loaded clips. Sound effects are loaded in the background when the game starts, and music is loaded when it is first requested.
/// </summary>
public sealed class LoadedAudioClips(SoundDefinitions library)
{
    private readonly ConcurrentDictionary<string, AudioClip> _clipsByName = new();
    private readonly HashSet<string> _requestedClipNames = [];

    // If this text changes, the cached clips are outdated and are rendered again.
    private readonly Lazy<string> _instrumentsFingerprint = new(() =>
        $"{typeof(SoundSynthesizer).Module.ModuleVersionId} {JsonConvert.SerializeObject(library.InstrumentsByName)}"
    );

    public AudioClip? FindOrLoadClip(string name)
    {
        if (_clipsByName.TryGetValue(name, out var clip))
            return clip;
        // The music is requested again in every frame, but must be loaded only once.
        var isFirstRequest = Audio.HasDevice && _requestedClipNames.Add(name);
        if (isFirstRequest)
            LoadMusic(name);
        return null;
    }

    private void LoadMusic(string name)
    {
        var recipe = library.SoundRecipesByName.GetValueOrDefault(name) ?? SoundDefinitions.ReadEventMusicRecipe(name);
        if (recipe is { Loop: true })
            BackgroundJobs.Run(() => LoadClip(name, recipe)).FireAndForget();
    }

    /// <summary>Loads all sound effects in advance. A sound effect that is not loaded when it is needed is not played at all.</summary>
    public void LoadSoundEffects()
    {
        foreach (var (name, recipe) in library.SoundRecipesByName.Where(entry => !entry.Value.Loop))
            LoadClip(name, recipe);
    }

    private void LoadClip(string name, SynthesizedSoundRecipe recipe)
    {
        var fingerprint = $"{_instrumentsFingerprint.Value} {JsonConvert.SerializeObject(recipe)}";
        _clipsByName[name] = AudioClip.GetOrCreate(name, fingerprint, () =>
            SoundSynthesizer.RenderSound(recipe, library.InstrumentsByName)
        );
    }
}
