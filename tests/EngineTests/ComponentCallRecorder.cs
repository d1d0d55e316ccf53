/*
 * Supplies what engine tests share: components that note each engine callback by name in one list,
 * and a base class that owns a headless engine. A test places a recorder on a node, lets the
 * engine run or sends it input, and then compares CallNames or counts a name. The two update
 * callbacks can also run an action of the test in the middle of a frame.
 */
namespace Tests.EngineTests;

/// <summary>Records which of its methods the engine calls.</summary>
public class ComponentCallRecorder : Component, IClickHandler, IDeselectHandler, IOverlapTriggerListener
{
    /// <summary>For example "start", "update" and "click".</summary>
    public List<string> CallNames { get; set; } = [];
    public Action? ActionOnUpdate { get; set; }
    public Action? ActionOnLateUpdate { get; set; }

    public static ComponentCallRecorder Create(float x, float y, float size = 200, Node? parent = null) =>
        new Node("Probe", parent) { Position = new Vector2(x, y), Size = new Vector2(size) }.AddComponent<ComponentCallRecorder>();

    public static Node CreateScreenRoot() => new Node("Screen").AddComponent<ScreenSpaceRoot>().Node;

    /// <summary>
    /// The whole text must match, so a deselection is counted only with the node's name, as in
    /// "deselect Probe".
    /// </summary>
    public int CountCalls(string callName) => CallNames.Count(call => call == callName);

    public void OnClick(PointerEvent pointer) => CallNames.Add("click");

    /// <summary>
    /// If no node was pressed, the entry is "deselect " with the space at its end.
    /// </summary>
    public void OnDeselect(Node? pressedNode) => CallNames.Add($"deselect {pressedNode?.Name}");

    public void OnTriggerEnter(OverlapTrigger other) => CallNames.Add("enter");

    public void OnTriggerExit(OverlapTrigger other) => CallNames.Add("exit");

    protected override void OnCreate() => CallNames.Add("create");

    protected override void OnStart() => CallNames.Add("start");

    protected override void OnDestroy() => CallNames.Add("destroy");

    protected override void FixedUpdate() => CallNames.Add("fixed");

    protected override void LateUpdate()
    {
        CallNames.Add("late");
        // The name is noted first, so the action already finds this call in the list, and the
        // entry stays even if the action throws.
        ActionOnLateUpdate?.Invoke();
    }

    protected override void Update()
    {
        CallNames.Add("update");
        ActionOnUpdate?.Invoke();
    }
}

/// <summary>
/// Dragging has its own class, so that a plain ComponentCallRecorder is no IDragHandler and tests
/// can choose between the two.
/// </summary>
public sealed class DragCallRecorder : ComponentCallRecorder, IDragHandler
{
    public void OnBeginDrag(PointerEvent pointer) => CallNames.Add("begin");

    public void OnDrag(PointerEvent pointer) => CallNames.Add("drag");

    public void OnEndDrag(PointerEvent pointer) => CallNames.Add("end");
}

/// <summary>The base of tests that need an engine without a game.</summary>
public abstract class EngineTestBase : IDisposable
{
    /// <summary>
    /// Read once when the class is initialized, so a later change of the screen size does not reach
    /// it.
    /// </summary>
    protected static readonly Vector2 ScreenCenter = Screen.Size / 2;

    /// <summary>
    /// Created before the constructor body of a derived class runs, so that body can already build
    /// nodes and run frames. The test framework makes a new instance for each test case, and with
    /// it a new engine.
    /// </summary>
    protected HeadlessEngine Engine { get; } = new();

    public virtual void Dispose()
    {
        Engine.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static void AssertNear(Vector2 expected, Vector2 actual, float tolerance = 0.01f) =>
        Assert.True(Vector2.Distance(expected, actual) <= tolerance, $"{actual} is not {expected}");
}
