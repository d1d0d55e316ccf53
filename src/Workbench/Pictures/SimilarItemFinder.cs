/*
 * Reports pairs of board items whose pictures are hard to tell apart, and draws those pairs on a
 * sheet. For each board, Run creates a new finder, which renders the items into one large grid and
 * cuts it into cells of pixels. Each cell is converted to CIELAB once per type of color vision,
 * and pairs are then compared pixel by pixel in that space. A pair keeps the vision type with the
 * smallest distance. Pixels stay in linear RGB until the last step, because the vision matrices
 * expect it.
 */
using SkiaSharp;

namespace Workbench;

/// <summary>Finds items of the same board that look similar at the size of a cell, also for players with color blindness.</summary>
internal sealed class SimilarItemFinder
{
    /// <summary>
    /// Together these make the rendered grid 24 * 48 = 1152 pixels wide. The cell size also fixes
    /// the length of the pixel arrays, 48 * 48 = 2304.
    /// </summary>
    private const int CellSizePixels = 48,
        ItemsPerImageRow = 24;

    /// <summary>If the levels of an item chain are easy to distinguish, their color distance is greater than this.</summary>
    private const float DefaultMaxColorDistance = 13;

    /// <summary>
    /// On a scale of 0 to 255. A pixel with an alpha of 40 or less does not count as covered, which
    /// keeps faint edges out of the average.
    /// </summary>
    private const int MinVisibleAlpha = 40;

    /// <summary>For each type of color vision, a matrix for linear red, green and blue (Machado and others, 2009).</summary>
    private static readonly (string Name, float[] Matrix)[] ColorVisionTypes =
    [
        ("all eyes", [1, 0, 0, 0, 1, 0, 0, 0, 1]),
        ("red-blind", [0.152f, 1.053f, -0.205f, 0.115f, 0.786f, 0.099f, -0.004f, -0.048f, 1.052f]),
        ("green-blind", [0.367f, 0.861f, -0.228f, 0.280f, 0.673f, 0.047f, -0.012f, 0.043f, 0.969f]),
        ("blue-blind", [1.256f, -0.077f, -0.179f, -0.078f, 0.931f, 0.148f, 0.005f, 0.691f, 0.304f]),
    ];

    /// <summary>
    /// Stands behind transparent pixels, so that items are compared as they look on the board.
    /// </summary>
    private static readonly Vector3 BoardColor = ToLinearRgb(new(0xFB, 0xE9, 0xD0));

    /// <summary>
    /// Filled by DrawItemsAndReadPixels, which must run before FindSimilarPairs. It holds the items
    /// of one board only, so items of different boards are not paired.
    /// </summary>
    private readonly List<Item> _items = [];

    [Command(
        "lookalikes [SET...] [--below 13] [-o FILE]",
        "Lists items of the same board whose colors are hard to tell apart, and draws them next to each other.",
        "SET  Only pairs with an item of this set",
        "--below 13  The largest color difference to report",
        "-o FILE  The picture to write; otherwise shots/lookalikes.png"
    )]
    public static int Run(CommandArguments arguments)
    {
        using var game = new HeadlessGame();
        // Must come before the loop, because ItemsOfEachBoard loads the items when it is read.
        ContentPacks.ActivateLocalPackFolders(ContentPackWriter.PackFolders);
        List<ItemPair> pairs = [];
        foreach (var items in ItemsOfEachBoard)
        {
            var board = new SimilarItemFinder();
            board.DrawItemsAndReadPixels(items);
            pairs.AddRange(
                board.FindSimilarPairs(arguments.PositionalArguments, arguments.GetOptionNumber("--below", DefaultMaxColorDistance))
            );
        }
        // The parallel search returns pairs in no fixed order. Sorting puts the most similar ones
        // first, both in the text and in the picture.
        pairs.Sort((a, b) => a.ColorDistance.CompareTo(b.ColorDistance));
        foreach (var pair in pairs)
            Console.WriteLine(
                $"{pair.ColorDistance, 5:0.0}  {pair.First.Name} {pair.Second.Name}  {ColorVisionTypes[pair.IndexOfMostConfusingColorVisionType].Name}"
            );
        // Without pairs the sheet would have a height of zero, so no picture is written.
        if (pairs.Count > 0)
            Console.WriteLine(HeadlessEngine.WriteFile(arguments.FindOptionValue("-o") ?? "shots/lookalikes.png", DrawPairs(pairs)));
        // Similar items are a finding and not an error, so they do not change the exit code.
        return 0;
    }

    /// <summary>The main board also contains the items of the daily challenge.</summary>
    private static IEnumerable<BoardItemData>[] ItemsOfEachBoard =>
        [
            BoardDataLoader
                .LoadMainBoard()
                .BoardItemDictionary.Values.Concat(DailyChallengeChecks.DailyChallengeItemSets)
                .SelectMany(set => set.Items),
            BoardWeekAndEventChecks.BoardWeekItems,
        ];

    /// <summary>Draws each pair in its real colors, and with the color vision for which both items look most similar.</summary>
    private static byte[] DrawPairs(List<ItemPair> pairs)
    {
        // A pair takes four cells and a gap of 16 pixels, 4 * 48 + 16 = 208 in width, and 48 + 4 =
        // 52 in height.
        const int PairsPerRow = 4,
            PairWidth = 4 * CellSizePixels + 16,
            PairHeight = CellSizePixels + 4;
        // Rounds up, so that 5 pairs give (5 + 3) / 4 = 2 rows.
        var rows = (pairs.Count + PairsPerRow - 1) / PairsPerRow;
        using var sheet = new SKBitmap(PairsPerRow * PairWidth, rows * PairHeight);
        sheet.Erase(SKColors.White);
        foreach (var (index, pair) in pairs.Index())
        {
            var left = index % PairsPerRow * PairWidth;
            var top = index / PairsPerRow * PairHeight;
            // Index 0 has the identity matrix, which leaves the colors as they are.
            DrawItem(sheet, left, top, pair.First, colorVisionIndex: 0);
            DrawItem(sheet, left + CellSizePixels, top, pair.Second, colorVisionIndex: 0);
            DrawItem(sheet, left + 2 * CellSizePixels, top, pair.First, pair.IndexOfMostConfusingColorVisionType);
            DrawItem(sheet, left + 3 * CellSizePixels, top, pair.Second, pair.IndexOfMostConfusingColorVisionType);
        }
        using var image = SKImage.FromBitmap(sheet);
        return image.EncodePng();
    }

    /// <summary>
    /// Copies a full square cell, including the board color that ReadItemPixels blended in behind
    /// the item.
    /// </summary>
    private static void DrawItem(SKBitmap sheet, int left, int top, Item item, int colorVisionIndex)
    {
        for (var pixel = 0; pixel < CellSizePixels * CellSizePixels; pixel++)
        {
            var color = ToColor(SimulateColorVision(item.LinearRgbPixels[pixel], ColorVisionTypes[colorVisionIndex].Matrix));
            sheet.SetPixel(left + pixel % CellSizePixels, top + pixel / CellSizePixels, color);
        }
    }

    private void DrawItemsAndReadPixels(IEnumerable<BoardItemData> allItems)
    {
        // Items that share an image would have a distance of zero. Only the first of them is kept,
        // and the report shows its name.
        var items = allItems.Where(item => item.Image is not null).DistinctBy(item => item.Image).ToList();
        var rows = (items.Count + ItemsPerImageRow - 1) / ItemsPerImageRow;
        var sheet = CreateItemGrid(items);
        // The rectangle is measured in cells and reaches from -rows up to 0, because the grid
        // grows downwards from y = 0. At 48 pixels per cell, cell borders fall exactly on pixel
        // borders, which the cutting below relies on.
        var picture = Renderer.CaptureImage(
            sheet,
            new Rect(0, -rows, ItemsPerImageRow, rows),
            ItemsPerImageRow * CellSizePixels,
            rows * CellSizePixels
        );
        using var pixels = SKBitmap.Decode(picture.ToPng());
        foreach (var (index, item) in items.Index())
            _items.Add(ReadItemPixels(item, pixels, index % ItemsPerImageRow * CellSizePixels, index / ItemsPerImageRow * CellSizePixels));
        sheet.Destroy();
    }

    private static Node CreateItemGrid(List<BoardItemData> items)
    {
        const float ItemSizeInCells = 0.885f;
        var sheet = new Node("Sheet");
        foreach (var (index, item) in items.Index())
        {
            // Item 25 is in column 1 and row 1, so its center is (1.5, -1.5). In the picture, its
            // cell starts at pixel (48, 48).
            var center = new Vector2(index % ItemsPerImageRow + 0.5f, -(index / ItemsPerImageRow) - 0.5f);
            var node = new Node("Item", sheet) { Size = new Vector2(ItemSizeInCells), Position = center };
            node.AddComponent<Picture>().Sprite = item.Image;
        }
        return sheet;
    }

    private static Item ReadItemPixels(BoardItemData item, SKBitmap sheet, int left, int top)
    {
        var linearPixels = new Vector3[CellSizePixels * CellSizePixels];
        var opaquePixels = new bool[CellSizePixels * CellSizePixels];
        for (var pixel = 0; pixel < linearPixels.Length; pixel++)
        {
            var color = sheet.GetPixel(left + pixel % CellSizePixels, top + pixel / CellSizePixels);
            opaquePixels[pixel] = color.Alpha > MinVisibleAlpha;
            // Blends in linear light. An alpha of 0 gives exactly the board color, and 255 gives
            // the color of the item.
            linearPixels[pixel] = Vector3.Lerp(BoardColor, ToLinearRgb(color), color.Alpha / 255f);
        }
        // Converted in advance, because each item takes part in many comparisons. The order
        // follows ColorVisionTypes, so an index into one is valid for the other.
        var labPixelsByVision = ColorVisionTypes.Select(vision =>
            Array.ConvertAll(linearPixels, pixel => ToCieLab(SimulateColorVision(pixel, vision.Matrix)))
        );
        return new(item.ToItemInfo().ToString(), linearPixels, opaquePixels, [.. labPixelsByVision]);
    }

    /// <summary>
    /// With j below i, each pair occurs once and no item meets itself. Names are tested by their
    /// beginning, before the costly comparison, and no names means no filter. The query runs only
    /// when AddRange reads it, on several threads that just read the list. A distance equal to the
    /// limit is not reported.
    /// </summary>
    private IEnumerable<ItemPair> FindSimilarPairs(string[] names, float maxDistance) =>
        from i in Enumerable.Range(0, _items.Count).AsParallel()
        from j in Enumerable.Range(0, i)
        where names.Length == 0 || names.Any(name => _items[i].Name.StartsWith(name) || _items[j].Name.StartsWith(name))
        let pair = CreatePairWithMinColorDistance(_items[j], _items[i])
        where pair.ColorDistance < maxDistance
        select pair;

    /// <summary>
    /// On a tie the lower index wins, so normal vision is named before the others.
    /// </summary>
    private static ItemPair CreatePairWithMinColorDistance(Item first, Item second) =>
        Enumerable
            .Range(0, ColorVisionTypes.Length)
            .Select(eye => new ItemPair(first, second, eye, GetColorDistance(first, second, eye)))
            .MinBy(pair => pair.ColorDistance)!;

    /// <summary>Returns the average color difference of all pixels that at least one of the items covers.</summary>
    private static float GetColorDistance(Item first, Item second, int colorVisionIndex)
    {
        var firstPixels = first.CieLabPixelsByColorVision[colorVisionIndex];
        var secondPixels = second.CieLabPixelsByColorVision[colorVisionIndex];
        var sum = 0f;
        var count = 0;
        for (var pixel = 0; pixel < firstPixels.Length; pixel++)
        {
            // A pixel that only one item covers still counts, and compares that item with the
            // board color. Differences in shape therefore raise the distance.
            if (!first.OpaquePixelMask[pixel] && !second.OpaquePixelMask[pixel])
                continue;
            sum += Vector3.Distance(firstPixels[pixel], secondPixels[pixel]);
            count++;
        }
        // Two covered pixels with distances 10 and 30 give 20. The lower bound of 1 prevents a
        // division of zero by zero when neither item covers a pixel.
        return sum / Math.Max(1, count);
    }

    /// <summary>
    /// The matrices have negative entries and rows that can exceed 1, so the result is clamped.
    /// Pure red seen as "red-blind" gives (0.152, 0.115, -0.004), and the last value becomes 0.
    /// ToColor depends on this range.
    /// </summary>
    private static Vector3 SimulateColorVision(Vector3 linearRgb, float[] matrix) =>
        Vector3.Clamp(
            new(
                matrix[0] * linearRgb.X + matrix[1] * linearRgb.Y + matrix[2] * linearRgb.Z,
                matrix[3] * linearRgb.X + matrix[4] * linearRgb.Y + matrix[5] * linearRgb.Z,
                matrix[6] * linearRgb.X + matrix[7] * linearRgb.Y + matrix[8] * linearRgb.Z
            ),
            Vector3.Zero,
            Vector3.One
        );

    private static Vector3 ToLinearRgb(SKColor color)
    {
        return new(Linear(color.Red), Linear(color.Green), Linear(color.Blue));

        // The sRGB curve, with its linear part for dark values: 3294.6 is 255 * 12.92. A byte of
        // 255 gives 1.
        static float Linear(byte value) => value <= 10 ? value / 3294.6f : MathF.Pow((value / 255f + 0.055f) / 1.055f, 2.4f);
    }

    private static SKColor ToColor(Vector3 linearRgb)
    {
        return new(Byte(linearRgb.X), Byte(linearRgb.Y), Byte(linearRgb.Z));

        static byte Byte(float value) => (byte)(255 * (value <= 0.0031f ? value * 12.92f : 1.055f * MathF.Pow(value, 1 / 2.4f) - 0.055f));
    }

    /// <summary>
    /// Goes through XYZ, divided by the white point. White makes x, y and z equal to 1 and so gives
    /// (100, 0, 0). In this space, the plain distance between two points roughly follows the
    /// difference that people see.
    /// </summary>
    private static Vector3 ToCieLab(Vector3 linearRgb)
    {
        var x = Root((0.4124f * linearRgb.X + 0.3576f * linearRgb.Y + 0.1805f * linearRgb.Z) / 0.9505f);
        var y = Root(0.2126f * linearRgb.X + 0.7152f * linearRgb.Y + 0.0722f * linearRgb.Z);
        var z = Root((0.0193f * linearRgb.X + 0.1192f * linearRgb.Y + 0.9505f * linearRgb.Z) / 1.089f);
        return new(116 * y - 16, 500 * (x - y), 200 * (y - z));

        static float Root(float value) => value > 0.008856f ? MathF.Cbrt(value) : 7.787f * value + 16 / 116f;
    }

    /// <summary>
    /// The last array is indexed first by color vision and then by pixel. The pixel arrays run row
    /// by row, so pixel 50 is at column 2, row 1.
    /// </summary>
    private sealed record Item(string Name, Vector3[] LinearRgbPixels, bool[] OpaquePixelMask, Vector3[][] CieLabPixelsByColorVision);

    private sealed record ItemPair(Item First, Item Second, int IndexOfMostConfusingColorVisionType, float ColorDistance);
}
