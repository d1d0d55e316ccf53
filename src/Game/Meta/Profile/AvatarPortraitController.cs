namespace RibbonRoom;

/// <summary>Photographs the characters as the player has dressed them, and keeps the pictures in files and in memory.</summary>
public sealed class AvatarPortraitController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<MetaEvent.MetaLevelUpdate>
{
    public const string CHAR_NAME_PREFIX = "character_",
        DefaultAvatar = "character_orlan",
        PortraitDirectory = "Portraits";

    private const float DELAY_TIME = 0.5f;

    private readonly Dictionary<string, PortraitData> _portraitCache = [];

    public record struct PortraitData(bool IsDefault, Sprite? PortraitSprite);

    private static MetaData MetaData => MasterController.Instance.MainBoardData.MetaData;
    private static MetaEntity Meta => CurrentGame.Player!.Meta;
    private static AvatarEntity Avatar => CurrentGame.Player!.User.AvatarEntity ??= new(Meta.MetaLevel);
    private static int Pixels => MetaData.AvatarPortraitAssetContainer.RenderTextureSize;

    public static string IdOf(int level) => CHAR_NAME_PREFIX + level;

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (!e.IsEventBoard)
            InitializeWaitingPortraitScreenShots().Forget();
    }

    public void OnEvent(MetaEvent.MetaLevelUpdate e) => GetCharacterPortraitSpriteFromScreenShot(e.NewLevel, isVisit: false);

    public PortraitData GetCachedPortrait(int level) => GetCachedPortrait(IdOf(level));

    /// <summary>A picture is read, or made if its file is missing or broken, when it is first asked for. Unknown ids give none.</summary>
    public PortraitData GetCachedPortrait(string portraitID)
    {
        if (_portraitCache.TryGetValue(portraitID, out var known))
            return known;
        if (MetaData.AvatarPortraitAssetContainer.GameMainCharacterDictionary.TryGetValue(portraitID, out var face))
            return _portraitCache[portraitID] = new(IsDefault: true, face.Photograph(Pixels));
        if (MetaData.MetaCharacterList.Find(character => IdOf(character.Level) == portraitID) is not { Level: var level } found)
            return default;
        if (level > Meta.MetaLevel)
            return new(IsDefault: true, found.MetaCollectionCompleteCharacterProfile.Photograph(Pixels));

        var saved = Avatar.WaitingPortraitScreenShots.Contains(level) ? null : Load(portraitID);
        LogManager.Log($"Portrait {portraitID} {(saved is null ? "not found on disk, generating new portrait" : "loaded from disk")}");
        return _portraitCache[portraitID] = new(IsDefault: false, saved ?? CaptureCharacterPortrait(level));
    }

    public Sprite? GetCharacterPortraitSpriteFromScreenShot(int charLevel, bool isVisit)
    {
        var id = IdOf(charLevel);
        if (isVisit)
            EventBus<ReportEvent.ProfilePictureIconUpdate>.Raise(new(id));
        var sprite = CaptureCharacterPortrait(charLevel);
        _portraitCache[id] = new(IsDefault: false, sprite);
        if (id == Avatar.SelectedAvatarIconID)
            EventBus<EntityUpdateEvent.OnSelectedAvatarImageChanged>.Raise(new());
        return sprite;
    }

    /// <summary>Another game takes the place of the one in which they were taken, and its friends wear other clothes.</summary>
    public static void DeletePortraits()
    {
        foreach (var name in DataFiles.NamesIn(PortraitDirectory))
            DataFiles.Try($"Failed to delete portrait {name}", () => DataFiles.Delete($"{PortraitDirectory}/{name}"));
    }

    private static string FileOf(string portraitID) => $"{PortraitDirectory}/{portraitID}.png";

    private static Sprite? Load(string portraitID)
    {
        byte[]? bytes = null;
        DataFiles.Try($"Failed to load portrait {portraitID} from disk", () => bytes = DataFiles.ReadBytes(FileOf(portraitID)));
        return bytes is { Length: > 0 } ? Sprite.FromPng(bytes) : null;
    }

    /// <summary>The level stays pending in the record until its file is written.</summary>
    private static Sprite? CaptureCharacterPortrait(int level)
    {
        if (MetaData.GetCharacterData(level) is not { } character)
            return null;
        var photo = character.GetPicture(MetaData.GetOutfit(Meta, level), MetaData.GetPosture(Meta, level)).Photograph(Pixels);
        Avatar.WaitingPortraitScreenShots.Add(level);
        if (DataFiles.Try($"Failed to save portrait {IdOf(level)}", () => Save(FileOf(IdOf(level)), photo.ToPng())))
            Avatar.WaitingPortraitScreenShots.Remove(level);
        return photo;

        // At each start the current character is looked at once more, and has rarely changed.
        static void Save(string file, byte[] png)
        {
            if (DataFiles.ReadBytes(file)?.AsSpan().SequenceEqual(png) == true)
                return;
            DataFiles.WriteBytes(file, png);
            LogManager.Log("Portrait saved to disk: " + file);
        }
    }

    private async Task InitializeWaitingPortraitScreenShots()
    {
        LogManager.Log("Starting waiting portrait cache initialization...");
        // The current character's file may be a step ahead of a record that a crash kept from being saved.
        foreach (var level in Avatar.WaitingPortraitScreenShots.Union([Meta.MetaLevel]).ToList())
        {
            await Async.Delay(DELAY_TIME, Life);
            GetCharacterPortraitSpriteFromScreenShot(level, isVisit: false);
        }
        LogManager.Log($"Waiting portrait cache initialized with {_portraitCache.Count} portraits");
    }
}
