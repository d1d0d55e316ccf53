/*
 * Gives engine tests a component that writes down, in order, which of its methods were called, and
 * a base class that owns the engine. A test puts a recorder on a node, lets the engine run or
 * sends input, and then compares the Calls list. The derived recorder adds drags to the same list,
 * so their order among clicks and updates can be checked too.
 */
namespace Tests.EngineTests;

/// <summary>A component that records the calls of its methods by the engine.</summary>
public class CallRecorder : Component, IClickHandler, IDeselectHandler, ITriggerListener
{
    /// <summary>Short names of the calls, such as "start", "update" and "click".</summary>
    public List<string> Calls { get; set; } = [];
    /// <summary>
    /// Runs right after "update" is recorded, which lets a test change things in the middle of a
    /// frame.
    /// </summary>
    public Action? UpdateAction { get; set; }
    public Action? LateUpdateAction { get; set; }

    public static CallRecorder Create(float x, float y, float size = 200, Node? parent = null) =>
        new Node("Probe", parent) { Position = new Vector2(x, y), Size = new Vector2(size) }.AddComponent<CallRecorder>();

    public static Node CreateScreen() => new Node("Screen").AddComponent<ScreenSpace>().Node;

    /// <summary>
    /// Matches the whole entry, so "deselect" alone does not count "deselect Probe".
    /// </summary>
    public int CountCalls(string name) => Calls.Count(call => call == name);

    public void OnClick(PointerEvent pointer) => Calls.Add("click");

    /// <summary>
    /// When nothing was hit the entry is "deselect " with the space at its end.
    /// </summary>
    public void OnDeselect(Node? hit) => Calls.Add($"deselect {hit?.Name}");

    public void OnTriggerEnter(OverlapTrigger other) => Calls.Add("enter");

    public void OnTriggerExit(OverlapTrigger other) => Calls.Add("exit");

    protected override void OnCreate() => Calls.Add("create");

    protected override void OnStart() => Calls.Add("start");

    protected override void OnDestroy() => Calls.Add("destroy");

    protected override void FixedUpdate() => Calls.Add("fixed");

    protected override void LateUpdate()
    {
        Calls.Add("late");
        LateUpdateAction?.Invoke();
    }

    protected override void Update()
    {
        Calls.Add("update");
        UpdateAction?.Invoke();
    }
}

/// <summary>
/// A plain CallRecorder does not handle drags, so tests can choose between a node that does and one
/// that does not.
/// </summary>
public sealed class DragCallRecorder : CallRecorder, IDragHandler
{
    public void OnBeginDrag(PointerEvent pointer) => Calls.Add("begin");

    public void OnDrag(PointerEvent pointer) => Calls.Add("drag");

    public void OnEndDrag(PointerEvent pointer) => Calls.Add("end");
}

/// <summary>The base of tests that need an engine without a game.</summary>
public abstract class EngineTestBase : IDisposable
{
    protected static readonly Vector2 ScreenCenter = Screen.Size / 2;

    /// <summary>
    /// It exists before the constructor body of a derived class runs, but not yet in that class's
    /// field initializers, which run earlier.
    /// </summary>
    protected HeadlessEngine Engine { get; } = new();

    /// <summary>
    /// An override has to call this one, or the engine stays undisposed.
    /// </summary>
    public virtual void Dispose()
    {
        Engine.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static void AssertNear(Vector2 expected, Vector2 actual, float within = 0.01f) =>
        Assert.True(Vector2.Distance(expected, actual) <= within, $"{actual} is not {expected}");
}
