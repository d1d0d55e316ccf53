/*
 * Turns the written wardrobe into the MetaData that the makeover runs on. Read fills the fields
 * from JSON, and Expand then walks the levels of a plan, taking the written characters first and
 * making up guests for the levels after them. Add builds one character with its tasks, and TaskOf
 * joins a step with what that character wears and is offered for it. Guests are worked out from
 * their number alone, without chance or saved state, so the same wardrobe and plan give the same
 * guests each time. Lists of skins are written as one text with spaces between the names.
 */
namespace RibbonRoom;

/// <summary>The characters of the makeover as they are written down: see <c>content/makeover/README.md</c>.</summary>
public sealed class Wardrobe
{
    private const int Options = 3;

    public Dictionary<string, Step> Steps = [];
    public OrderedDictionary<string, string> Avatars = [];
    public List<Character> Characters = [];
    /// <summary>
    /// Names come round again after GuestNames.Count guests, and FirstOfTheName counts in the same
    /// rhythm. With 10 characters and 20 names, level 31 is guest 20, takes the first name again
    /// and gets level 11 as its Namesake.
    /// </summary>
    public List<string> GuestNames = [],
        GuestFaces = [];
    public List<Theme> GuestThemes = [];

    public static Wardrobe Load() => Read(Assets.Text("makeover/wardrobe.json"));

    public static Wardrobe Read(string text) => JsonConvert.DeserializeObject<Wardrobe>(text)!;

    public MetaData Expand(MetaTaskPlan plan)
    {
        var data = new MetaData();
        foreach (var (id, skins) in Avatars)
            data.AvatarPortraitAssetContainer.GameMainCharacterDictionary[id] = new(Words(skins), "smile");
        // Levels start at 1 and guests at 0: with 10 written characters, level 10 reads
        // Characters[9] and level 11 becomes Guest(0).
        for (var level = 1; level <= plan.Characters; level++)
            Add(data, level, level <= Characters.Count ? Characters[level - 1] : Guest(level - Characters.Count - 1), plan.OrderOf(level));
        return data;
    }

    private static List<string> Words(string text) => [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)];

    /// <summary>
    /// Wraps round at the end of the list, so turn 7 in a list of 5 gives entry 2. The list must
    /// not be empty, because the remainder would divide by zero, and the turn must not be negative.
    /// </summary>
    private static T InTurn<T>(List<T> list, int turn) => list[turn % list.Count];

    private void Add(MetaData data, int level, Character character, List<string> order)
    {
        // The tutorial speaks for the first character.
        var isTaught = level == 1;
        // She starts with the skins of all her Before entries on; the task of the same name lists
        // them again for removal.
        var template = new MetaCharacterData
        {
            Level = level,
            Name = character.Name,
            DefaultSkins = ["plain", .. Words(character.Face), .. character.Before.Values.SelectMany(Words)],
            BackgroundAnimationReference = character.Room is { } room ? $"room-{room}" : null,
        };
        // The order decides the task numbers, which start at 1. The same task objects go into the
        // common list and into her Makeover.
        var tasks = order.Select((name, place) => TaskOf(character, name, level, place + 1)).ToList();
        var story = character.Story ?? level.ToString();
        data.MetaCharacterTemplates.Add(template);
        data.MetaTaskItemList.AddRange(tasks);
        data.MetaCharacterList.Add(
            new()
            {
                Level = level,
                Name = character.Name,
                Namesake = FirstOfTheName(level),
                Story = story,
                IntroText = isTaught ? [] : [$"key_char_intro_{story}"],
                BackgroundChangeText = isTaught ? [] : [$"key_char_newroom_{story}"],
                MetaCollectionBackground = Color.Parse(character.Color),
                Character = template,
                Makeover = tasks,
            }
        );
    }

    // Guests take their names in turn.
    private int FirstOfTheName(int level) =>
        level <= Characters.Count ? level : Characters.Count + 1 + (level - Characters.Count - 1) % GuestNames.Count;

    /// <summary>
    /// Whether a task is a choice depends on the character, not on the step: it is optional exactly
    /// when she has options under the step's name.
    /// </summary>
    private MetaTaskItemData TaskOf(Character character, string name, int level, int taskNo)
    {
        // A name in the plan that is missing from Steps throws here, whereas missing options or
        // Before entries count as empty.
        var step = Steps[name];
        var options = character.Options.GetValueOrDefault(name, []).ConvertAll(Words);
        var before = Words(character.Before.GetValueOrDefault(name, ""));
        var isOptional = options.Count > 0;
        return new()
        {
            Level = level,
            TaskNo = taskNo,
            TaskImage = Sprite.Get(step.Picture),
            IsOptionalTask = isOptional,
            IsClothes = step.IsClothes,
            Animation = step.Animation,
            AnimationSkinRemovalTimeMs = step.ChangeMs,
            AnimationSkinListRemoval = isOptional ? [] : before,
            OptionSkinListPreRemoval = isOptional ? before : [],
            OptionSkinsAdditionOption0 = options.ElementAtOrDefault(0) ?? [],
            OptionSkinsAdditionOption1 = options.ElementAtOrDefault(1) ?? [],
            OptionSkinsAdditionOption2 = options.ElementAtOrDefault(2) ?? [],
            OptionCrop = step.Crop is [var x, var y, var side] ? new Rect(x, y, side, side) : default,
        };
    }

    /// <summary>Each rack is gone through at a pace of its own, so every guest meets a new combination.</summary>
    private Character Guest(int number)
    {
        // The theme is picked by number, so a guest's story, room, card colour and skin colours
        // come from the same theme.
        var theme = InTurn(GuestThemes, number);
        // Moves the colours on by one more each time the themes come round. With four themes of
        // four colours, guests 0 and 4 share a theme but have turns 0 and 5, so they begin with
        // colours 0 and 1.
        var turn = number + number / GuestThemes.Count;
        return new()
        {
            Name = InTurn(GuestNames, number),
            Story = theme.Story,
            Room = theme.Room,
            Color = theme.Color,
            Face = InTurn(GuestFaces, number),
            Before = Steps
                .Where(step => step.Value.Before.Count > 0)
                .Select((step, index) => (step.Key, InTurn(step.Value.Before, Start(index))))
                .ToDictionary(),
            Options = Steps
                .Where(step => step.Value.Rack.Count > 0)
                .Select(
                    (step, index) =>
                        (
                            step.Key,
                            Enumerable
                                .Range(0, Options)
                                .Select(option =>
                                    InTurn(step.Value.Rack, Start(index) + option).Replace("*", InTurn(theme.Colors, turn + option))
                                )
                                .ToList()
                        )
                )
                .ToDictionary(),
        };

        // The index counts just the steps that pass the filter, so a new step in the middle shifts
        // the looks of guests in the steps after it. The division keeps short lists from repeating
        // early: for rack 0 with four entries, guests 0 to 3 start at 0, 2, 1 and 3, and without
        // it they would start at 0, 2, 0 and 2.
        int Start(int rack) => number * (rack + 2) + number / (rack + 2) + rack;
    }

    /// <summary>One kind of task. Guests arrive in one of its <c>Before</c> and choose among three of its <c>Rack</c>.</summary>
    public sealed class Step
    {
        [ContentReference(ContentReferenceKind.Picture)]
        public string Picture = "";
        public CharacterAnimationName Animation;
        public int ChangeMs;
        public bool IsClothes;
        /// <summary>
        /// Left, top and side of a square. TaskOf uses it only if it has exactly three numbers, and
        /// otherwise takes the default Rect.
        /// </summary>
        public float[] Crop = [];
        public List<string> Before = [],
            Rack = [];
    }

    /// <summary>A face, what each task rids her of, and what each task offers.</summary>
    public sealed class Character
    {
        public string Name = "",
            Color = "",
            Face = "";
        /// <summary>
        /// If this is null, Add uses the level as text, so the character of level 4 has the intro
        /// key key_char_intro_4.
        /// </summary>
        public string? Story;

        /// <summary>Where she waits until she is happy. The first character has none: the player's first sight of home should be the sunny room.</summary>
        public string? Room;
        public Dictionary<string, string> Before = [];
        public Dictionary<string, List<string>> Options = [];
    }

    /// <summary>An occasion and the colours that suit it, which take the place of the stars on the racks.</summary>
    public sealed class Theme
    {
        public string Story = "",
            Room = "",
            Color = "";
        /// <summary>
        /// Needs at least one colour even if no rack has a star, because Guest picks the colour
        /// before it looks for stars.
        /// </summary>
        public List<string> Colors = [];
    }
}
