/*
 * Supplies portraits by ID from three sources in turn: the memory cache, the PNG file and a new
 * rendering. GetPortrait serves requests, while RenderPortraitAgain replaces a portrait when the
 * current character changes. Once a main board is initialized, RenderMissingPortraits works
 * through the levels whose files are outdated. The list WaitingPortraitScreenShots in the player's
 * save connects these paths: a level in it means that its file must not be used.
 */
namespace RibbonRoom;

/// <summary>Renders portraits of the characters in their current outfits, and caches them in files and in memory.</summary>
public sealed class AvatarPortraitController
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<HomeScreenEvents.CurrentCharacterChanged>
{
    public const string CharacterPortraitIdPrefix = "character_",
        DefaultPortraitId = "character_orlan",
        PortraitDirectory = "Portraits";

    private const float RenderIntervalSeconds = 0.5f;

    /// <summary>
    /// Holds default portraits and those of characters who are not locked. A locked character is
    /// left out, because her portrait changes when she is reached.
    /// </summary>
    private readonly Dictionary<string, CachedPortrait> _portraitsById = [];

    public record struct CachedPortrait(bool IsDefault, Sprite? Sprite);

    private static MakeoverData MakeoverData => CurrentGame.MainBoardData.MakeoverData;
    private static MetaEntity SavedMakeoverProgress => CurrentGame.Player!.Meta;
    /// <summary>
    /// Creates the entity on first access if the save has none, starting from the current
    /// MetaLevel.
    /// </summary>
    private static AvatarEntity AvatarEntity => CurrentGame.Player!.User.AvatarEntity ??= new(SavedMakeoverProgress.MetaLevel);
    private static int PortraitSizePixels => MakeoverData.DefaultAvatarPortraits.PortraitSizePixels;

    /// <summary>
    /// Level 7 gives "character_7". The same ID is the cache key and the file name.
    /// </summary>
    public static string GetPortraitId(int characterLevel) => CharacterPortraitIdPrefix + characterLevel;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        // Event boards start no rendering.
        if (!e.IsEventBoard)
            RenderMissingPortraits().FireAndForget();
    }

    public void OnEvent(HomeScreenEvents.CurrentCharacterChanged e) => RenderPortraitAgain(e.NewCharacterLevel, isVisitingCharacter: false);

    public CachedPortrait GetPortrait(int characterLevel) => GetPortrait(GetPortraitId(characterLevel));

    /// <summary>
    /// Returns a portrait. On first use, it is loaded from its file, or rendered if that fails. The result is empty for unknown IDs.
    /// </summary>
    public CachedPortrait GetPortrait(string portraitID)
    {
        if (_portraitsById.TryGetValue(portraitID, out var cachedPortrait))
            return cachedPortrait;
        if (MakeoverData.DefaultAvatarPortraits.DefaultPortraitsById.TryGetValue(portraitID, out var defaultPicture))
        {
            var defaultPortrait = new CachedPortrait(IsDefault: true, defaultPicture.GetPortrait(PortraitSizePixels));
            _portraitsById[portraitID] = defaultPortrait;
            return defaultPortrait;
        }

        var character = MakeoverData.Characters.Find(character => GetPortraitId(character.CharacterLevel) == portraitID);
        // An unknown ID gives a default value with a null Sprite, and this result is not cached.
        return character == null ? default : GetPortraitOfCharacter(character, portraitID);
    }

    private CachedPortrait GetPortraitOfCharacter(CharacterProfile character, string portraitID)
    {
        // With MetaLevel 4, character 5 is locked and is shown as she looks after her makeover,
        // while character 4 is shown in her current outfit.
        var isCharacterLocked = character.CharacterLevel > SavedMakeoverProgress.MetaLevel;
        if (isCharacterLocked)
            return new(IsDefault: true, character.AppearanceAfterMakeover.GetPortrait(PortraitSizePixels));

        var portrait = new CachedPortrait(IsDefault: false, LoadOrRenderPortrait(portraitID, character.CharacterLevel));
        _portraitsById[portraitID] = portrait;
        return portrait;
    }

    private static Sprite? LoadOrRenderPortrait(string portraitID, int characterLevel)
    {
        // A waiting level means that the last write did not succeed, so a file that exists may
        // show an older outfit.
        var isSavedPortraitOutdated = AvatarEntity.WaitingPortraitScreenShots.Contains(characterLevel);
        var savedSprite = isSavedPortraitOutdated ? null : LoadPortrait(portraitID);
        LogManager.Log(
            $"Portrait {portraitID} {(savedSprite is null ? "not found on disk, generating new portrait" : "loaded from disk")}"
        );
        return savedSprite ?? RenderAndSavePortrait(characterLevel);
    }

    /// <summary>
    /// Skips both the cache and the file, and overwrites both. The portrait must be in the cache
    /// before SelectedAvatarChanged is raised, so that receivers who ask for it get the new one.
    /// </summary>
    public Sprite? RenderPortraitAgain(int characterLevel, bool isVisitingCharacter)
    {
        var id = GetPortraitId(characterLevel);
        if (isVisitingCharacter)
            EventBus<AnalyticsEvents.AvatarUnlocked>.Raise(new(id));
        var sprite = RenderAndSavePortrait(characterLevel);
        _portraitsById[id] = new(IsDefault: false, sprite);
        if (id == AvatarEntity.SelectedAvatarIconID)
            EventBus<PlayerDataEvents.SelectedAvatarChanged>.Raise(new());
        return sprite;
    }

    /// <summary>Deletes all portrait files. Called before another save is used.</summary>
    public static void DeletePortraitFiles()
    {
        // Each file is deleted in its own guarded action, so a failure is logged and the others
        // are still tried.
        foreach (var name in PlayerDataFiles.ListFileNames(PortraitDirectory))
            PlayerDataFiles.TryFileActionOrLogError($"Failed to delete portrait {name}", () =>
                PlayerDataFiles.Delete($"{PortraitDirectory}/{name}")
            );
    }

    private static string GetFilePath(string portraitID) => $"{PortraitDirectory}/{portraitID}.png";

    private static Sprite? LoadPortrait(string portraitID)
    {
        byte[]? bytes = null;
        PlayerDataFiles.TryFileActionOrLogError($"Failed to load portrait {portraitID} from disk", () =>
            bytes = PlayerDataFiles.ReadBytes(GetFilePath(portraitID))
        );
        // After a failed read, bytes is still null. Null and an empty file both give null, which
        // makes the caller render the portrait.
        return bytes is { Length: > 0 } ? Sprite.CreateFromPng(bytes) : null;
    }

    private static Sprite? RenderAndSavePortrait(int characterLevel)
    {
        // Without visuals for this level, nothing is rendered or written.
        if (MakeoverData.FindCharacterVisuals(characterLevel) is not { } character)
            return null;
        var photo = character
            .GetAppearance(
                MakeoverData.GetOutfit(SavedMakeoverProgress, characterLevel),
                MakeoverData.FindPosture(SavedMakeoverProgress, characterLevel)
            )
            .GetPortrait(PortraitSizePixels);
        SavePortraitOrRetryAtNextStart(characterLevel, photo);
        return photo;
    }

    /// <summary>
    /// Writes the file of a portrait. If this fails, the character's level stays in the save's list of waiting portraits, and the next
    /// start of the game tries again.
    /// </summary>
    private static void SavePortraitOrRetryAtNextStart(int characterLevel, Sprite photo)
    {
        // Added before the write and removed only after success, so an interrupted or failed write
        // leaves the level marked.
        AvatarEntity.WaitingPortraitScreenShots.Add(characterLevel);
        var isSaved = PlayerDataFiles.TryFileActionOrLogError($"Failed to save portrait {GetPortraitId(characterLevel)}", () =>
            Save(GetFilePath(GetPortraitId(characterLevel)), photo.ToPng())
        );
        if (isSaved)
            AvatarEntity.WaitingPortraitScreenShots.Remove(characterLevel);

        // Writes the file only if the portrait has changed, because the current character is rendered again at each start.
        static void Save(string file, byte[] png)
        {
            // A missing file gives null, which is not equal to true, so the portrait is written.
            if (PlayerDataFiles.ReadBytes(file)?.AsSpan().SequenceEqual(png) == true)
                return;
            PlayerDataFiles.WriteBytes(file, png);
            LogManager.Log("Portrait saved to disk: " + file);
        }
    }

    private async Task RenderMissingPortraits()
    {
        LogManager.Log("Starting waiting portrait cache initialization...");
        // The current character is always rendered again, because after a crash, the portrait file may show a task that is missing in the
        // save.
        foreach (var level in AvatarEntity.WaitingPortraitScreenShots.Union([SavedMakeoverProgress.MetaLevel]).ToList())
        {
            // Spreads the work out: three portraits start 0.5 seconds apart instead of in one
            // frame.
            await Async.Delay(RenderIntervalSeconds, DestroyToken);
            RenderPortraitAgain(level, isVisitingCharacter: false);
        }
        LogManager.Log($"Waiting portrait cache initialized with {_portraitsById.Count} portraits");
    }
}
