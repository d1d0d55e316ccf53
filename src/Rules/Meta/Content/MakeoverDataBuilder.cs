namespace RibbonRoom;

/// <summary>Builds the data of the makeover from its content files, which <c>content/makeover/README.md</c> describes.</summary>
public sealed class MakeoverDataBuilder
{
    private const int OutfitOptionsPerTaskOfGuestCharacter = 3;

    public Dictionary<string, Step> Steps = [];
    public OrderedDictionary<string, string> Avatars = [];
    public List<CharacterDescription> Characters = [];
    public List<string> GuestNames = [],
        GuestFaces = [];
    public List<GuestCharacterTheme> GuestThemes = [];

    public static MakeoverDataBuilder Load() => Assets.Parse("makeover/wardrobe.json", Parse);

    public static MakeoverDataBuilder Parse(string json) => JsonConvert.DeserializeObject<MakeoverDataBuilder>(json)!;

    public MakeoverData CreateMakeoverData(MakeoverTaskPlan plan)
    {
        var data = new MakeoverData();
        foreach (var (id, skins) in Avatars)
            data.DefaultAvatarPortraits.DefaultPortraitsById[id] = new(SplitWords(skins), "smile");
        for (var level = 1; level <= plan.Characters; level++)
        {
            var character = level <= Characters.Count ? Characters[level - 1] : CreateGuestCharacter(level - Characters.Count - 1);
            AddCharacter(data, level, character, plan.GetTaskNamesInOrder(level));
        }
        return data;
    }

    private static List<string> SplitWords(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)];

    private static T GetElementAtWrappedIndex<T>(List<T> list, int index) => list[index % list.Count];

    private void AddCharacter(MakeoverData makeoverData, int characterLevel, CharacterDescription character, List<string> taskNames)
    {
        var isIntroducedByTutorial = characterLevel == 1;
        var visuals = new CharacterVisuals
        {
            CharacterLevel = characterLevel,
            Name = character.Name,
            DefaultSkins = ["plain", .. SplitWords(character.Face), .. character.Before.Values.SelectMany(SplitWords)],
            RoomFigureName = character.Room is { } room ? $"room-{room}" : null,
        };
        var tasks = taskNames.Select((name, place) => CreateTaskVisuals(character, name, characterLevel, place + 1)).ToList();
        var story = character.Story ?? characterLevel.ToString();
        makeoverData.CharacterVisuals.Add(visuals);
        makeoverData.TaskVisuals.AddRange(tasks);
        makeoverData.Characters.Add(
            new()
            {
                CharacterLevel = characterLevel,
                Name = character.Name,
                FirstCharacterLevelWithSameName = GetFirstCharacterLevelWithSameName(characterLevel),
                StoryKeySuffix = story,
                IntroTextKeys = isIntroducedByTutorial ? [] : [$"key_char_intro_{story}"],
                NewRoomTextKeys = isIntroducedByTutorial ? [] : [$"key_char_newroom_{story}"],
                CardColor = Color.Parse(character.Color),
                CharacterVisuals = visuals,
                TaskVisuals = tasks,
            }
        );
    }

    // Returns the level of the first character with the same name. The designed characters are followed by guests, whose names repeat.
    private int GetFirstCharacterLevelWithSameName(int characterLevel)
    {
        if (characterLevel <= Characters.Count)
            return characterLevel;
        var firstGuestLevel = Characters.Count + 1;
        return firstGuestLevel + (characterLevel - firstGuestLevel) % GuestNames.Count;
    }

    private MakeoverTaskVisuals CreateTaskVisuals(CharacterDescription character, string taskName, int characterLevel, int taskNo)
    {
        var step = Steps[taskName];
        var options = character.Options.GetValueOrDefault(taskName, []).ConvertAll(SplitWords);
        var before = SplitWords(character.Before.GetValueOrDefault(taskName, ""));
        var hasOptions = options.Count > 0;
        return new()
        {
            CharacterLevel = characterLevel,
            TaskNo = taskNo,
            TaskImage = Sprite.Get(step.Picture),
            HasOptions = hasOptions,
            IsClothesTask = step.IsClothes,
            TaskAnimationName = step.Animation,
            SkinChangeDelayMs = step.ChangeMs,
            RemovedSkins = hasOptions ? [] : before,
            SkinsRemovedByAnyOption = hasOptions ? before : [],
            FirstOptionSkins = options.ElementAtOrDefault(0) ?? [],
            SecondOptionSkins = options.ElementAtOrDefault(1) ?? [],
            ThirdOptionSkins = options.ElementAtOrDefault(2) ?? [],
            OptionPreviewCrop = step.Crop is [var x, var y, var side] ? new Rect(x, y, side, side) : default,
        };
    }

    /// <summary>
    /// Creates a guest: a character that is combined from lists of names, faces, outfits and themes. Each list of outfits repeats at a
    /// different interval.
    /// </summary>
    private CharacterDescription CreateGuestCharacter(int guestIndex)
    {
        var theme = GetElementAtWrappedIndex(GuestThemes, guestIndex);
        var themeRound = guestIndex / GuestThemes.Count;
        var firstColorIndex = guestIndex + themeRound;
        var guest = new CharacterDescription
        {
            Name = GetElementAtWrappedIndex(GuestNames, guestIndex),
            Story = theme.Story,
            Room = theme.Room,
            Color = theme.Color,
            Face = GetElementAtWrappedIndex(GuestFaces, guestIndex),
        };
        foreach (var (outfitListIndex, (name, step)) in Steps.Where(step => step.Value.Before.Count > 0).Index())
            guest.Before[name] = GetElementAtWrappedIndex(step.Before, GetFirstOutfitIndex(outfitListIndex));
        foreach (var (outfitListIndex, (name, step)) in Steps.Where(step => step.Value.Rack.Count > 0).Index())
            guest.Options[name] = GetOutfitOptionsOfGuestCharacter(step, GetFirstOutfitIndex(outfitListIndex), theme, firstColorIndex);
        return guest;

        int GetFirstOutfitIndex(int outfitListIndex)
        {
            var indexStepPerGuest = outfitListIndex + 2;
            var extraShiftToVaryCombinations = guestIndex / indexStepPerGuest;
            return outfitListIndex + guestIndex * indexStepPerGuest + extraShiftToVaryCombinations;
        }
    }

    private static List<string> GetOutfitOptionsOfGuestCharacter(Step step, int startIndex, GuestCharacterTheme theme, int firstColorIndex)
    {
        List<string> options = [];
        for (var option = 0; option < OutfitOptionsPerTaskOfGuestCharacter; option++)
        {
            var skins = GetElementAtWrappedIndex(step.Rack, startIndex + option);
            var color = GetElementAtWrappedIndex(theme.Colors, firstColorIndex + option);
            options.Add(skins.Replace("*", color));
        }
        return options;
    }

    /// <summary>
    /// A kind of makeover task. A guest first wears an outfit from <c>Before</c>, and the player then chooses among three from <c>Rack</c>.
    /// </summary>
    public sealed class Step
    {
        [ContentReference(ContentReferenceKind.Picture)]
        public string Picture = "";
        public MakeoverTaskAnimationName Animation;
        public int ChangeMs;
        public bool IsClothes;
        public float[] Crop = [];
        public List<string> Before = [],
            Rack = [];
    }

    /// <summary>A character's name and face, the skins that each task removes, and the options that each task offers.</summary>
    public sealed class CharacterDescription
    {
        public string Name = "",
            Color = "",
            Face = "";
        public string? Story;

        /// <summary>
        /// The room that is shown until the character is happy. The first character has no such room, so new players see the sunny room
        /// when they first open the home screen.
        /// </summary>
        public string? Room;
        public Dictionary<string, string> Before = [];
        public Dictionary<string, List<string>> Options = [];
    }

    /// <summary>The theme of a guest: her story, her room, and the colors that replace the asterisks in <see cref="Step.Rack"/>.</summary>
    public sealed class GuestCharacterTheme
    {
        public string Story = "",
            Room = "",
            Color = "";
        public List<string> Colors = [];
    }
}
